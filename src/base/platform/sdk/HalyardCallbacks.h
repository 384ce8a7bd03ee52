#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "platform/sdk/HalyardRecords.h"

// One record of callbacks for each kind of message from the SDK. Register a record with `IHalyardCombine` to
// get its messages; the last one counts. All are called on the main thread, never inside the request. If a
// record or list is none, it couldn't be read or didn't arrive.

using SdkNotice = Callback<void()>;
using SdkText = Callback<void(std::string)>;

struct ReportErrorInfoCallback {
    Callback<void(std::string tag, std::string message)> OnErrorCallback;
};

struct InitSDKCallback {
    SdkNotice OnSuccessCallback, OnExitCallback;
    SdkText OnFailedCallback;
    SdkNotice OnNetworkErrorCallback;
};

struct AccountChangedCallback {
    Callback<void(std::optional<AuthAccountInfo>)> OnAccountChangedCallback;
    SdkNotice OnAccountLogoutCallback;
};

struct SignInCallback {
    Callback<void(std::optional<AuthAccountInfo>)> OnSuccessCallback;
    SdkText OnFailedCallback;
    SdkNotice OnCancelCallback;
};
struct SilentSignInCallback : SignInCallback {};

struct SignOutCallback {
    SdkNotice OnSuccessCallback;
    SdkText OnFailedCallback;
};
struct CancelAuthorizationCallback : SignOutCallback {};

struct DurationLimitCallback {
    SdkNotice OnDurationLimitCallback;
};

struct ExitCallback {
    SdkNotice OnExitCallback, OnCancelCallback;
};

struct PayCallback {
    SdkText OnCreateOrderIdCallback;
    Callback<void(std::string product, std::optional<PayCompleteInfo>)> OnPayCompleteCallback;
    SdkText OnPaySuccessCallback;
    Callback<void(std::string product, std::string code)> OnPayFailedCallback;
    SdkNotice OnHaveUnconsumedProductsCallback;
    SdkText OnPayCancelCallback;
    Callback<void(std::string product, std::optional<PayLimitInfo>)> OnPayLimitCallback;
};

struct QueryProductInfoCallback {
    Callback<void(std::optional<std::vector<ProductInfo>>)> OnSuccessCallback;
    SdkText OnFailedCallback;
    SdkNotice OnAreaNotSupported;
};

struct QueryOwnedPurchasesCallback {
    Callback<void(std::optional<std::vector<PayCompleteInfo>>)> OnSuccessCallback;
    SdkText OnFailedCallback;
};

struct PersonalRecommendCallback {
    SdkNotice OnSuccessCallback, OnNextActivationCallback;
    SdkText OnFailureCallback;
};

struct InterstitialAdCallback {
    SdkNotice OnShowCallback;
    SdkText OnFailedCallback;
    SdkNotice OnClickedCallback, OnClosedCallback;
};
struct NativeAdCallback : InterstitialAdCallback {};

struct RewardAdCallback {
    SdkNotice OnRewardedCallback;
    SdkText OnFailedCallback;
    SdkNotice OnShowCallback, OnClosedCallback;
};
