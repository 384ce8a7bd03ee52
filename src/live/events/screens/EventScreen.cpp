#include "events/screens/EventScreen.h"

#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/game/SceneScript.h"
#include "core/services/ZoServices.h"
#include "data/FCConsts.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/ui/Ui.h"
#include "events/gacha/ZoGachaManager.h"
#include "events/live/ZoEventManager.h"
#include "events/screens/Component_NGUI_EventBar.h"
#include "events/screens/EventHealCellCondition.h"
#include "foundation/ITimerService.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "loot/views/Component_CurrencyBar.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "ui/InLevel_UIEventHandler.h"

namespace Texts = ScriptLocalization::Script;
using Hud = InLevel_UIEventHandler;

void EventScreen::Describe(Fields<EventScreen>& fields) {
    using T = EventScreen;
    fields.Add<&T::EventProgressBar>().Add<&T::CountdownClock>().Add<&T::GachaButton>();
    fields.Handler<&T::ToggleEventInfoPanel>().Handler<&T::GachaButton_Pressed>();
}

void EventScreen::Register() {
    RegisterComponent<EventScreen>();
    SceneScript::At(SceneMoment::LevelShown, [] {
        if (Exists()) Instance()->WatchEvents();
    });
}

namespace {
/// Tells the player, who then leaves.
void LeaveEvent(const ZoEventDefinition& event, std::string text, const char* why) {
    auto note = ZoEventManager::NoteOf(event, std::move(text));
    note->IsUnexpected = true;  // the event can end at any moment
    note->CloseCallback = &Game::Request_LoadWorldMap;
    PopupManager::Show(note);
    LogError(why);
}
}  // namespace

void EventScreen::WatchEvents() {
    const LevelData& data = Game::S().CurrentLevel->Data;
    UpdateEventUIState(true);
    if (data.IsEventLevel()) EventStatusChecker().Forget();
}

void EventScreen::UpdateEventUIState(bool force) {
    bool isEvent = ZoEventManager::IsPlayerInEventLevelAndEventIsPlayable(Game::S().CurrentLevel->ID);
    const Shared<ZoEventDefinition>& current = ZoEventManager::S().eventDefinition;
    bool wasEvent = Hud::Instance()->IsInEvent();
    // Whenever it is checked, as a new list from the server may change the number.
    Hud::Instance()->SetInEvent(isEvent, isEvent ? current->zoEventCustomData().shopUnlockThreshold : 0);
    if (isEvent == wasEvent && !force) return;
    Show(EventProgressBar, isEvent);
    Show(CountdownClock, isEvent);
    if (!isEvent) return Show(GachaButton, false);
    const ZoEventDefinition& event = *current;
    if (!ZoEventManager::HasEventBeenStarted(event)) ZoEventManager::AddLevelToStartedList(event);
    ZoAnalyticsHelper::SendEventFunnelEvent(event.GetEventName(), "success");
    if (EventProgressBar) EventProgressBar->SetEventCurrencyIcon(event);
    ZoEventManager::RefreshEventUI();
}

Task<> EventScreen::EventStatusChecker() {
    // Kept here, as a new list may lack it, or have this level's next event.
    Shared<ZoEventDefinition> event;
    while (true) {
        co_await Delay(1, GetDestroyToken());
        const Shared<Level>& level = Game::S().CurrentLevel;
        if (!level) continue;
        auto present = ZoEventManager::GetCurrentEvent(level->ID);
        if (present && (!event || event->GetID() == present->GetID()))
            event = Shared<ZoEventDefinition>(present.Get());
        if (!event) continue;
        if (ZoEventManager::IsPlayerInEventLevelAndEventIsPlayable(level->ID)) CheckHealedCellsTriggers();
        const ITimerService& clock = ZoServices::GetTimerService();
        if (!clock.IsRemoteTimeDirty()) {
            if (event->GetEventState() == EventState::Finished) {
                LeaveEvent(*event, Texts::Event_Event_Over_Popup_Desc(), "活动地图,活动结束");
                co_return;
            }
        } else if (Game::InAnEventArea_Type1_ResourceCollection() && clock.RemoteTimeRetries() > 1) {
            LeaveEvent(*event, Texts::Event_Offline_Popup_Desc(), "活动地图,触发网络中断");
            ZoAnalyticsHelper::SendEventFunnelEvent(event->GetEventName(), "offline");
            co_return;
        }
        UpdateEventUIState(false);
    }
}

void EventScreen::CheckHealedCellsTriggers() {
    bool isInitial = std::exchange(_initialCheck, false);
    for (IEventStatusChecker* checker : std::vector(_statusCheckers)) checker->CheckTriggers(isInitial);
    bool isShopUnlocked = Hud::IsShopUnlocked();
    if (std::exchange(_wasShopUnlocked, isShopUnlocked) != isShopUnlocked) Currencies::UpdateShopPips();
    const ZoEventDefinition& event = *ZoEventManager::S().eventDefinition;
    int healed = Board::Instance()->GetHealedCellCount();
    bool hadVaults = GachaButton && GachaButton->IsActiveSelf();
    bool hasVaults =
        ZoGachaManager::GetGachaDefinition() && healed > event.zoEventCustomData().gachaUnlockThreshold;
    Show(GachaButton, hasVaults);
    if (hasVaults && !hadVaults && !isInitial) ZoGachaManager::NoteOpened(event);
}

void EventScreen::ToggleEventInfoPanel() {
    ZoAnalyticsHelper::SendUIEvent("event", "event_info");
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    if (!event) return;
    if (ZoServices::GetTimerService().IsRemoteTimeDirty() && !Game::InAnEventArea_Type1_ResourceCollection())
        return PopupManager::Show(ZoEventManager::NoteOf(*event, Texts::Event_Offline_Popup_Desc()));
    ZoEventManager::S().ClickedEventDefinition = event;
    ZoEventManager::ShowLiveEventEntryPopup();
}

void EventScreen::GachaButton_Pressed() {
    LogInfo("Gacha button pressed");
    ZoAnalyticsHelper::SendStoreFunnelEvent(
        FCConsts::STORE_TYPE__GACHA, FCConsts::STORE_FUNNEL_EVENT_TYPE__STORE_OPEN, nullptr, -1, "event");
    PopupManager::Show("ModalGachaShop");
}
