#include "platform/Component_NGUI_ModalRateApp.h"

#include "core/app/Deployment.h"
#include "devtools/SROptions.h"
#include "engine/core/Log.h"
#include "engine/platform/Device.h"

void Component_NGUI_ModalRateApp::openAPPinMarket(const std::string& appid) {
    std::string page = Deployment::Get().storePage + appid;
    if (GameDebugHelper::S().isDebugMode) LogError("跳转到:" + page);
    Device::OpenAddress(page);
}
