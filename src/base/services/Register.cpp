#include "services/Register.h"

#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/script/Console.h"
#include "services/CRMAttributeManagementService.h"
#include "services/policy/GDPRClientService.h"
#include "services/policy/GDPRDialogs.h"

namespace {
using DialogType = GDPRDialogController::DialogType;
Ref<GDPRDialogController> PolicyDialogs() {
    return dynamic_cast<GDPRClientService&>(ZoServices::GetGDPRService()).Dialogs();
}
}  // namespace

void RegisterServices() {
    RegisterGDPRDialogs();
    RegisterComponent<CRMAttributeHelper>();
    // policy DIALOG ...: shows these dialogs of the data policy, one after the other.
    Console::AddCommand("policy", [](const std::vector<std::string>& words) {
        for (const std::string& word : words)
            PolicyDialogs()->BuildQueue().Add(ParseEnum<DialogType>(word).value(),
                                              {.SHOW_WITH_ALLOW_DENY = true});
        PolicyDialogs()->Dequeue();
    });
    Console::AddValue("policy", [] {
        bool isUp = ServiceLocator::Instance().HasService<IGDPRClientService>();
        return EnumText(isUp ? PolicyDialogs()->CurrentDialogType() : DialogType::None);
    });
    Console::AddValue("consent", [] { return EnumText(ZoServices::GetGDPRService().GetConsentStatus()); });
}
