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
    fields.Add<&T::uid>().Add<&T::openId>().Add<&T::unionId>();
    fields.Add<&T::idToken>().Add<&T::accessToken>();
    fields.Add<&T::authorizationCode>().Add<&T::kid>().Add<&T::macKey>();
    fields.Add<&T::tokenType>().Add<&T::macAlgorithm>();
}
std::string AuthAccountInfo::Text() const {
    return TextOf(*this, {"idToken", "accessToken", "authorizationCode", "macKey"});
}

void PayCompleteInfo::Describe(Fields<PayCompleteInfo>& fields) {
    using T = PayCompleteInfo;
    fields.Add<&T::iapData>().Add<&T::iapSignature>().Add<&T::orderId>();
    fields.Add<&T::kind>().Add<&T::productId>().Add<&T::productName>();
    fields.Add<&T::price>().Add<&T::purchaseTime>();
    fields.Add<&T::purchaseToken>().Add<&T::devPayload>();
    fields.Add<&T::currency>().Add<&T::country>().Add<&T::payOrderId>();
}
std::string PayCompleteInfo::Text() const {
    return TextOf(*this, {"iapData", "purchaseToken"});
}

void PayLimitInfo::Describe(Fields<PayLimitInfo>& fields) {
    using T = PayLimitInfo;
    fields.Add<&T::status>().Add<&T::title>().Add<&T::desc>();
}
std::string PayLimitInfo::Text() const {
    return TextOf(*this);
}

void ProductInfo::Describe(Fields<ProductInfo>& fields) {
    using T = ProductInfo;
    fields.Add<&T::id>().Add<&T::name>().Add<&T::price>().Add<&T::desc>();
    fields.Add<&T::currency>().Add<&T::priceStr>();
}
std::string ProductInfo::Text() const {
    return TextOf(*this);
}

void AntiAddictionInfo::Describe(Fields<AntiAddictionInfo>& fields) {
    using T = AntiAddictionInfo;
    fields.Add<&T::isVerifySuccess>().Add<&T::state>();
}
std::string AntiAddictionInfo::Text() const {
    return TextOf(*this);
}
