#include "platform/sdk/HalyardRecords.h"

#include <set>

#include "engine/core/Fields.h"
#include "engine/core/JsonCodec.h"

namespace {
template <class T>
std::string TextOf(const T& record, const std::set<std::string_view>& secrets = {}) {
    std::string text;
    for (const FieldInfo& field : FieldsOf<T>().All()) {
        if (secrets.contains(field.name)) continue;
        Json value = ToJson(*field.type, field.In(&record));
        if (!text.empty()) text += ", ";
        text += field.name + ": ";
        if (field.type->kind == TypeKind::Bool)
            text += value.AsBool() ? "True" : "False";
        else
            text += field.type->kind == TypeKind::Text ? value.AsText() : value.Text();
    }
    return text;
}
}  // namespace

void AuthAccountInfo::Describe(Fields<AuthAccountInfo>& fields) {
    using T = AuthAccountInfo;
    fields.Add("uid", &T::uid).Add("openId", &T::openId).Add("unionId", &T::unionId);
    fields.Add("idToken", &T::idToken).Add("accessToken", &T::accessToken);
    fields.Add("authorizationCode", &T::authorizationCode).Add("kid", &T::kid).Add("macKey", &T::macKey);
    fields.Add("tokenType", &T::tokenType).Add("macAlgorithm", &T::macAlgorithm);
}
std::string AuthAccountInfo::Text() const {
    return TextOf(*this, {"idToken", "accessToken", "authorizationCode", "macKey"});
}

void PayCompleteInfo::Describe(Fields<PayCompleteInfo>& fields) {
    using T = PayCompleteInfo;
    fields.Add("iapData", &T::iapData).Add("iapSignature", &T::iapSignature).Add("orderId", &T::orderId);
    fields.Add("kind", &T::kind).Add("productId", &T::productId).Add("productName", &T::productName);
    fields.Add("price", &T::price).Add("purchaseTime", &T::purchaseTime);
    fields.Add("purchaseToken", &T::purchaseToken).Add("devPayload", &T::devPayload);
    fields.Add("currency", &T::currency).Add("country", &T::country).Add("payOrderId", &T::payOrderId);
}
std::string PayCompleteInfo::Text() const {
    return TextOf(*this, {"iapData", "iapSignature", "purchaseToken"});
}

void PayLimitInfo::Describe(Fields<PayLimitInfo>& fields) {
    using T = PayLimitInfo;
    fields.Add("status", &T::status).Add("title", &T::title).Add("desc", &T::desc);
}
std::string PayLimitInfo::Text() const {
    return TextOf(*this);
}

void ProductInfo::Describe(Fields<ProductInfo>& fields) {
    using T = ProductInfo;
    fields.Add("id", &T::id).Add("name", &T::name).Add("price", &T::price).Add("desc", &T::desc);
    fields.Add("currency", &T::currency).Add("priceStr", &T::priceStr);
}
std::string ProductInfo::Text() const {
    return TextOf(*this);
}

void AntiAddictionInfo::Describe(Fields<AntiAddictionInfo>& fields) {
    using T = AntiAddictionInfo;
    fields.Add("isVerifySuccess", &T::isVerifySuccess).Add("state", &T::state);
}
std::string AntiAddictionInfo::Text() const {
    return TextOf(*this);
}
