#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "platform/sdk/HalyardCallbacks.h"

/// The device's SDK for accounts, payments, films and limits on young players' time. Slow calls answer
/// through the registered callbacks.
struct IHalyardCombine {
    virtual ~IHalyardCombine() = default;
    /// The shop that the game came from. Some behave differently, such as "huawei".
    virtual std::string GetChannelName() = 0;
    virtual bool IsEnablePayOrder() = 0;
    virtual bool IsChannelDebug() = 0;
    virtual bool IsSandbox() = 0;
    virtual void SetDebug(bool debug) = 0;
    virtual void SetSandbox(bool sandbox) = 0;
    virtual void SetChannelDebug(bool debug) = 0;
    virtual void SetReportErrorInfoCallback(ReportErrorInfoCallback callback) = 0;

    virtual void SetInitSDK(InitSDKCallback callback) = 0;
    virtual void InitSDK() = 0;

    virtual void SetAccountChangedCallback(AccountChangedCallback callback) = 0;
    virtual void SetUserId(const std::string& userId) = 0;
    virtual void SetSignIn(SignInCallback callback) = 0;
    virtual void SignIn() = 0;
    virtual void SetSilentSignIn(SilentSignInCallback callback) = 0;
    virtual void SilentSignIn() = 0;
    virtual void SetSignOut(SignOutCallback callback) = 0;
    virtual void SignOut() = 0;
    virtual void SetCancelAuthorization(CancelAuthorizationCallback callback) = 0;
    virtual void CancelAuthorization() = 0;

    virtual bool IsSupportAntiAddiction() = 0;
    virtual AntiAddictionInfo QueryAntiAddictionInfo() = 0;
    /// False if the device rejects it.
    virtual bool ConfirmRealName(const std::string& name, const std::string& idNumber) = 0;
    virtual void SetAntiAddictionDurationLimit(DurationLimitCallback callback) = 0;
    virtual void AddPayAmountMonth(int64_t price) = 0;
    virtual void RedPayAmountMonth(int64_t price) = 0;
    virtual int64_t QueryPayAmountMonth() = 0;

    virtual void SetExitGame(ExitCallback callback) = 0;
    virtual void ExitGame() = 0;
    virtual bool HasExit() = 0;
    virtual bool HasMoreGame() = 0;
    virtual void ShowMoreGame() = 0;
    virtual bool HasJumpToUpdateGame() = 0;
    virtual void JumpToUpdateGame() = 0;

    virtual void SetPayType(int type) = 0;
    virtual void SetPay(PayCallback callback) = 0;
    virtual void Pay(const std::string& id, float price, const std::string& itemName, const std::string& desc,
                     const std::string& devPayload) = 0;
    virtual bool IsQueryProductInfoFromSdkServer() = 0;
    virtual void SetQueryProductInfo(QueryProductInfoCallback callback) = 0;
    virtual void QueryProductInfo(const std::vector<std::string>& productIds) = 0;
    virtual void SetQueryOwnedPurchase(QueryOwnedPurchasesCallback callback) = 0;
    virtual void QueryOwnedPurchase() = 0;
    virtual void ConsumeOwnedPurchase(const std::string& cpOrderId, const std::string& iapData) = 0;

    virtual bool IsBlack() = 0;
    virtual bool IsAbroad() = 0;
    virtual bool IsLoadedRewardAdAd() = 0;
    virtual bool GetPersonalRecommend() = 0;
    virtual void SetPersonalRecommendCallback(PersonalRecommendCallback callback) = 0;
    virtual void SetPersonalRecommend(bool flag) = 0;
    virtual void SetRewardAdCallback(RewardAdCallback callback) = 0;
    virtual void ShowRewardAd() = 0;
    virtual void SetNativeAdCallback(NativeAdCallback callback) = 0;
    virtual void ShowNativeAd() = 0;
    virtual void SetInterstitialAdCallback(InterstitialAdCallback callback) = 0;
    virtual void ShowInterstitialAd() = 0;

    virtual void DisableExit(bool bo) = 0;
    virtual void ShowToast(const std::string& msg) = 0;
};

struct HalyardBridge {
    static IHalyardCombine& Instance();
};
