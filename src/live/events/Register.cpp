#include "events/Register.h"

#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/game/SavedParts.h"
#include "core/game/SceneScript.h"
#include "data/ContentForms.h"
#include "engine/core/Static.h"
#include "engine/text/Format.h"
#include "events/currency/Component_ServerCurrencyBar.h"
#include "events/currency/Component_UI_EventCurrency.h"
#include "events/currency/EventCurrencyMgr.h"
#include "events/errands/DailyQuestManager.h"
#include "events/features/EventCharger.h"
#include "events/features/Register.h"
#include "events/features/UI_FeatureController.h"
#include "events/gacha/Component_NGUI_Gacha.h"
#include "events/live/ZoEventManager.h"
#include "events/screens/Register.h"
#include "foundation/logging/LoggerManager.h"
#include "level/Level.h"
#include "save/engine/SaveFileKind.h"
#include "save/records/EventRecords.h"
#include "save/records/LevelCompanionRecords.h"
#include "save/records/SettingsRecord.h"
#include "save/store/PlayersNotes.h"
#include "ui/notices/Announcements.h"

namespace {
/// Leaderboards no longer exist. A name that the player once had there stays in the save.
struct ZoLeaderboardController {
    std::string PlayerName;
};

/// Things on the board may ask for the event, so it must be known before.
void PrepareLevel() {
    const Level& level = *Game::S().CurrentLevel;
    if (level.Data.IsEventLevel()) {
        ZoEventManager::OnEnterEvent(level.ID);
        EventCurrencyMgr::Instance().OnEnterEvent(level.ID);
    }
    UI_FeatureController::PrepareFor(level);
}
void TellVisit() {
    const Level& level = *Game::S().CurrentLevel;
    if (!level.Data.IsEventLevel()) return;
    Ptr<const EventCurrency> points = EventCurrencyMgr::Instance().GetCurrentCurrency();
    LoggerManager::Logger().Debug(
        Format("进入活动地图{0} 积分={1} 治愈地块={2}", level.ID, points ? points->Amount : 0,
               Board::Instance()->GetHealedCellCount()),
        LoggerManager::NetWorkEventID);
}
}  // namespace

void RegisterEvents() {
    SceneScript::At(SceneMoment::BeforeBoard, &PrepareLevel);
    SceneScript::At(SceneMoment::LevelShown, &TellVisit);
    RegisterEventScreens();
    Announcements::Add(AnnouncementID::EventBegan, &ZoEventManager::DueAnnouncement);
    Announcements::Add(AnnouncementID::EventTeaser, &ZoEventManager::DueTeaser);
    Announcements::Add(AnnouncementID::EventVaults, &ZoGachaManager::DueVaults);
    for (const char* note :
         {ZoGachaManager::k_newVaults, EventChargerMgr::k_hasSeen, ZoEventManager::k_finalRewardShown})
        PlayersNotes::Add(note);
    RegisterComponent<Component_GachaTier>();
    RegisterComponent<Component_NGUI_Gacha>();
    RegisterComponent<Component_NGUI_GachaCountdown>();
    RegisterComponent<Component_NGUI_GachaFree>();
    RegisterComponent<Component_ServerCurrencyBar>();
    RegisterComponent<Component_UI_EventCurrency>();
    EventCurrencyMgr::Register();
    RegisterSettings<ZoLiveEventResponse>("events/InitalEvent");
    RegisterLevelFeatures();
    SaveFileKind::Register<SaveData_EventCharger>(SaveData_EventCharger::FileId);
    SaveFileKind::Register<SaveData_LevelChineseLong>("*_ChineseLong");
    SavedParts<SaveData_Settings>::AddPairs([](auto& saved, auto copy) {
        copy(saved.m_playerName, Static<ZoLeaderboardController>().PlayerName);
    });
    DailyQuestManager::Register();
    ZoEventManager::Register();
    AddEventOptions();
}
