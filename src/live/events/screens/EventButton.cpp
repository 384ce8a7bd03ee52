#include "events/screens/EventButton.h"

#include <algorithm>

#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiSprite.h"
#include "engine/ui/UiToggle.h"
#include "foundation/ITimerService.h"
#include "level/Level.h"
#include "reports/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/Component_NGUI_AutoCenterChild.h"

namespace Texts = ScriptLocalization::Script;

// ---- One ----

namespace {
bool ShouldShow(const Ref<ZoEventDefinition>& event) {
    if (!event || !ZoEventManager::IsEventLoaded() || !ZoEventManager::CanSeeEventPopup() ||
        ZoServices::GetTimerService().IsRemoteTimeDirty())
        return false;
    EventState state = event->GetEventState();
    const Shared<Level>& level = Game::S().CurrentLevel;
    bool isPlayed = level && level->ID == event->GetLevelId() &&
                    ZoEventManager::IsPlayerInEventLevelAndEventIsPlayable(level->ID);
    return (state == EventState::Countdown || state == EventState::Live) && !isPlayed;
}
}  // namespace

void EventButton::SetEventName(const std::string& levelId) {
    if (eventName != levelId) UiIntent::RenewMoved(*GetNode());
    eventName = levelId;
    GetNode()->SetActive(false);
    UpdateState();
}

void EventButton::UpdateState() {
    Ref<ZoEventDefinition> event = ZoEventManager::GetCurrentEvent(eventName);
    if (!ShouldShow(event)) return SetActive(false);
    if (!GetNode()->IsActiveSelf()) ZoAnalyticsHelper::SendEventFunnelEvent(event->GetEventName(), "visible");
    SetActive(true);
    if (EventIcon) EventIcon->SetTexture(event->iconTexture);
    bool isLive = event->GetEventState() == EventState::Live;
    Show(Rays, isLive && !Game::InAwayLevel());
    SetText(Label, isLive ? Format(Texts::Event_Camp_Side_Button_During(),
                                   TimeSpans::Format(double(event->GetTimeUntilEventEnds())))
                          : Format(Texts::Event_Camp_Side_Button_Before(),
                                   TimeSpans::Format(double(event->GetTimeUntilEventStarts()))));
}

void EventButton::SetActive(bool isVisible) {
    if (GetNode()->IsActiveSelf() == isVisible) return;
    GetNode()->SetActive(isVisible);
    Show(Indicator, isVisible);
    GameEvent_EventBtnVisbleChanged::Fire(this);
}
void EventButton::OnButtonClick() {
    ZoEventManager::OnEventButtonClick(eventName);
}
void EventButton::Describe(Fields<EventButton>& fields) {
    using T = EventButton;
    fields.Require<&T::Label>().Add<&T::Rays>().Add<&T::EventIcon>();
    fields.Handler<&T::OnButtonClick>();
}

// ---- All of them ----

using Buttons = EventButtonContainer;

void Buttons::OnEnable() {
    Refresh().Forget();
}
void Buttons::Start() {
    Show(Place, false);
    GameEvent_EventBtnVisbleChanged::Listen({this, &Buttons::OnEventButtonVisibleChanged});
    AutoCenterChild->LastIndex.Subscribe({this, &Buttons::OnCenter});
    ZoEventManager::S().GameEventFetchStatus.Subscribe(
        {this, [this](EventFetchStatus status) { UpdateButtons(status).Forget(); }});
}
void Buttons::OnDestroy() {
    GameEvent_EventBtnVisbleChanged::Unlisten({this, &Buttons::OnEventButtonVisibleChanged});
}

Task<> Buttons::Refresh() {
    CancelToken whileOn = WhileOn();
    while (true) {
        co_await Delay(1, whileOn);
        for (const Ref<EventButton>& button : eventButtons) button->UpdateState();
    }
}

Task<> Buttons::UpdateButtons(EventFetchStatus status) {
    if (status != EventFetchStatus::Success) co_return;
    co_await ZoServices::GetTimerService().UntilConnectServerTime();
    if (IsLeaving() || !ZoEventManager::IsEventLoaded()) co_return;
    std::vector events = ZoEventManager::S().events;
    std::ranges::reverse(events);  // the running one must come last
    List<Ref<UiToggle>> dots =
        FillRows<UiToggle>(IndicatorGrid, "EventButton_Dot", events, [](UiToggle&, const auto&) {});
    int next = 0;
    eventButtons = FillRows<EventButton>(ButtonGrid, "EventButton", events,
                                         [&](EventButton& button, const Shared<ZoEventDefinition>& event) {
                                             button.Indicator = dots[next++];
                                             button.SetEventName(event->GetLevelId());
                                         });
    OnCenter(std::max<int>(AutoCenterChild->LastIndex, 0));
    OnEventButtonVisibleChanged({});
}

void Buttons::OnEventButtonVisibleChanged(Ref<EventButton>) {
    int visible = 0;
    for (const Ref<EventButton>& button : eventButtons) visible += button->GetNode()->IsActiveSelf();
    Show(Place, visible > 0);
    Show(IndicatorGrid, visible > 1);
    ButtonGrid->RepositionNextFrame();
    IndicatorGrid->RepositionNextFrame();
}

void Buttons::OnCenter(int page) {
    if (page >= 0 && page < eventButtons.Count()) SetChosen(eventButtons[page]->Indicator, true);
}

void Buttons::Describe(Fields<Buttons>& fields) {
    fields.Require<&Buttons::Place>().Require<&Buttons::ButtonGrid>();
    fields.Require<&Buttons::IndicatorGrid>().Require<&Buttons::AutoCenterChild>();
}
