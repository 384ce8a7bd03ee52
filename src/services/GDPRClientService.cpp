#include "services/GDPRClientService.h"

#include "core/services/EventDispatcher.h"
#include "engine/core/MainThread.h"

void GDPRClientService::Start() {
    // Who listens asks for services that are registered only after this call.
    mainthread::Post([] {
        EventDispatcher::DispatchEvent(
            "gdpr-boot-complete",
            {{"gdpr-boot-complete-payload-concent-status", "0"}, {"sdk_version", "0.3.14"}});
    });
}
