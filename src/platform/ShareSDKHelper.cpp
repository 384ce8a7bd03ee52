#include "platform/ShareSDKHelper.h"

#include "engine/core/Log.h"

void ShareSDKHelper::SubmitPolicyGrantResult() {
    LogInfo("the SDK for sharing hears that its privacy policy is accepted");
}
