#include "events/Register.h"

#include "core/game/LoadScript.h"
#include "events/Component_ServerCurrencyBar.h"
#include "events/EnterLevelItems.h"
#include "events/errands/DailyQuestManager.h"
#include "events/gacha/Component_NGUI_Gacha.h"
#include "events/live/ZoEventManager.h"
#include "events/screens/Component_NGUI_EventBar.h"
#include "events/screens/EventRewardPopups.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/EventRecords.h"
#include "save/records/LevelCompanionRecords.h"

void RegisterEvents() {
    LoadScript::Read(LoadScriptID::Events, &EnterLevelItems::CheckEventLevelPanelBug);
    RegisterComponent<Component_GachaTier>();
    RegisterComponent<Component_NGUI_Gacha>();
    RegisterComponent<Component_NGUI_GachaCountdown>();
    RegisterComponent<Component_NGUI_GachaFree>();
    RegisterComponent<Component_NGUI_EventBar>();
    RegisterComponent<Component_NGUI_LiveEvent_RewardDisc>();
    RegisterComponent<Component_NGUI_LiveEvent_RewardDisc_Slot>();
    RegisterComponent<RewardTrack>();
    RegisterComponent<RewardText>();
    RegisterComponent<Component_NGUI_ModalLiveEvent>();
    RegisterComponent<Component_NGUI_ModalLiveEvent_DoubleItems>();
    RegisterComponent<Component_NGUI_ModalLiveEvent_Upsell>();
    RegisterComponent<Component_ServerCurrencyBar>();
    SaveFileKind::Register<SaveData_EventCharger>("EventChargerOrder");
    SaveFileKind::Register<SaveData_LevelChineseLong>("*_ChineseLong");
    DailyQuestManager::Register();
    ZoEventManager::Register();
}
