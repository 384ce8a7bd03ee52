#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Enum.h"

template <class T>
class Fields;

// The contents of the device SDK's answers. `Text` is for logs, without anything secret.

/// The account signed in on the device.
struct AuthAccountInfo {
    std::string uid, openId, unionId, idToken, accessToken, authorizationCode, kid, macKey, tokenType,
        macAlgorithm;
    std::string Text() const;
    static void Describe(Fields<AuthAccountInfo>& fields);
};

/// A completed payment. It stays open until its order is consumed.
struct PayCompleteInfo {
    std::string iapData, iapSignature, orderId;
    int kind = 0;
    std::string productId, productName;
    int64_t price = 0, purchaseTime = 0;
    std::string purchaseToken, devPayload, currency, country;
    std::string payOrderId;  // the SDK's own
    std::string Text() const;
    static void Describe(Fields<PayCompleteInfo>& fields);
};

/// Why a payment was refused.
struct PayLimitInfo {
    bool status = false;
    std::string title, desc;
    std::string Text() const;
    static void Describe(Fields<PayLimitInfo>& fields);
};

struct ProductInfo {
    std::string id, name;
    double price = 0;
    std::string desc, currency;
    std::string priceStr;  // as displayed
    std::string Text() const;
    static void Describe(Fields<ProductInfo>& fields);
};

ENUM(AntiAddictionState, LOGIN_SUCCESS, EXITED, SWITCH_ACCOUNT, PERIOD_RESTRICT, DURATION_LIMIT,
     REAL_NAME_STOP, FAILED = 9)

/// Whether the player may play now. True unless they are known to be too young.
struct AntiAddictionInfo {
    bool isVerifySuccess = true;
    int state = 0;  // an `AntiAddictionState`
    std::string Text() const;
    static void Describe(Fields<AntiAddictionInfo>& fields);
};
