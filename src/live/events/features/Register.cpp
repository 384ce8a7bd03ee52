#include "events/features/Register.h"

#include "core/game/LoadScript.h"
#include "events/features/EventCharger.h"
#include "events/features/ShowInEventLevel.h"
#include "events/features/UIFeatureChineseLong.h"
#include "events/features/UIFeatureSteamPunk.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/DrawnObject.h"
#include "popups/PopupManager.h"

void RegisterLevelFeatures() {
    SteamPointDefinition::RegisterTable();
    LoadScript::Read(LoadScriptID::Events, &SteamPointDefinition::LoadSteamPointDefinition);
    RegisterComponent<UI_FeatureController>();
    RegisterComponent<ShowInEventLevel>();
    RegisterComponent<UIFeatureSteamPunk>();
    RegisterComponent<Component_NGUI_SteamPunk>();
    RegisterComponent<Component_NGUI_EventCharger>();
    UIFeatureChineseLong::Register();
    CustomCalls::Register("CustomCall_OpenCharger", [](Ref<DrawnObject> charger, CallDetails) {
        PopupManager::Show(Make<EventChargerDefinition>(charger));
        return true;
    });
}
