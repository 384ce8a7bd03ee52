#include "platform/ShareSDKHelper.h"

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/platform/NativeSdk.h"

namespace {
void OnResult(const std::string& callback, const std::vector<std::string>& texts) {
    if (callback == "onCancel") return LogInfo("cancel !");
    const std::string table = texts.empty() ? "{}" : texts.front();
    if (callback != "onFailure") return LogInfo(callback + ": " + table);
    Json failure = Json::Parse(table);
    LogWarning("fail! " + failure["stack"].Text() + " " + failure["msg"].Text());
}
}  // namespace

void ShareSDKHelper::Start() {
    for (const char* kind :
         {"SetAuthorize", "SetShareContent", "SetGetUserInfo", "SetGetFriendList", "SetFollowFriend"})
        NativeSdk::SetListener(kind, &OnResult);
    SubmitPolicyGrantResult();
}

void ShareSDKHelper::SubmitPolicyGrantResult() {
    NativeSdk::Call("SubmitPolicyGrantResult", {true});
}
