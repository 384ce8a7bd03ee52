#include "events/screens/EventHud.h"

#include <fmt/format.h>

#include "commerce/event/ZoTimedEventOfferManager.h"
#include "core/game/Game.h"
#include "data/FCConsts.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "events/live/ZoEventManager.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "objects/PrefabDB.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"

// ---- The time ----

void HUD_EventCountdown::Update() {
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    SetText(Label, event ? Format(ScriptLocalization::Script::Event_Camp_Side_Button_During(),
                                  TimeSpans::Format(double(event->GetTimeUntilEventEnds())))
                         : "");
}
void HUD_EventCountdown::Describe(Fields<HUD_EventCountdown>& fields) {
    fields.Require<&HUD_EventCountdown::Label>();
}

// ---- The goals ----

namespace {
constexpr const char* k_reward = "ModalFinalEventMissionReward";
}  // namespace

void HUD_EventMissionProgressBar::OnEnable() {
    Show(Tag, false);
    Watch().Forget();
}
Task<> HUD_EventMissionProgressBar::Watch() {
    CancelToken whileOn = WhileOn();
    do co_await Delay(1, whileOn);
    while (!Game::InLevelOrHome() || ShowProgress());
}

/// False once there is nothing left to watch.
bool HUD_EventMissionProgressBar::ShowProgress() {
    const LevelGoals& goals = Game::S().CurrentLevel->Data.Goals();
    int done = goals.GoalsCompleteInAllChains(), total = goals.GoalChainTotalCount();
    bool hasGoals = Game::InAnEventArea() && total > 0;
    Show(Tag, hasGoals);
    if (!hasGoals) return false;
    SetValue(ProgressBar, float(done) / float(total));
    SetText(Label, fmt::format("{}/{}", done, total));
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    if (ChestIcon && event && !event->zoEventCustomData().finalMissionRewards.empty())
        ChestIcon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(
            event->zoEventCustomData().finalMissionRewards[0].Thing()));
    Show(ChestIcon, done < total);
    Show(CompleteIcon, done == total);
    if (done == total) {
        if (ZoEventManager::TryGiveEndMissionReward()) OnClick();
        return false;
    }
    return true;
}
void HUD_EventMissionProgressBar::OnClick() {
    PopupManager::Show(k_reward);
}
Shared<ModalDialogDefinition> HUD_EventMissionProgressBar::DueReward() {
    constexpr int k_reached = 2;
    if (!Game::InAnEventArea() || ZoEventManager::RewardPopupAutoShown() ||
        Game::S().CurrentLevel->Data.Goals().GoalsCompleteInAllChains() < k_reached)
        return {};
    return ModalDialogDefinition::Create(k_reward);
}
void HUD_EventMissionProgressBar::Describe(Fields<HUD_EventMissionProgressBar>& fields) {
    using T = HUD_EventMissionProgressBar;
    fields.Require<&T::Tag>().Require<&T::ProgressBar>().Require<&T::Label>();
    fields.Add<&T::ChestIcon>().Add<&T::CompleteIcon>();
    fields.Handler<&T::OnClick>();
}

// ---- The offer ----

void HUD_EventOfferButton::OnEnable() {
    Show(Button, false);
    Watch().Forget();
}
Task<> HUD_EventOfferButton::Watch() {
    CancelToken whileOn = WhileOn();
    while (true) {
        co_await Delay(1, whileOn);
        bool isOffered = ShouldAppear();
        Show(Button, isOffered);
        if (isOffered) ShowEvent(*ZoEventManager::S().eventDefinition);
    }
}
void HUD_EventOfferButton::ShowEvent(const ZoEventDefinition& event) {
    std::string icon = event.GetEventTimedOfferIconSpriteName();
    if (!icon.empty()) SetSprite(Icon, icon);
    SetText(TimeLabel, TimeSpans::Format(double(event.GetTimeUntilEventEnds())));
}
bool HUD_EventOfferButton::ShouldAppear() {
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().eventDefinition;
    return Game::CanMakePurchase() && ZoEventManager::IsEventLoaded() && Game::InAnEventArea() && event &&
           event->GetEventState() == EventState::Live && event->GetLevelId() == Game::S().CurrentLevel->ID &&
           !event->GetEventOfferItems().empty() && !ZoTimedEventOfferManager::IsBought(*event);
}
void HUD_EventOfferButton::OnClick() {
    ZoAnalyticsHelper::SendStoreFunnelEvent(FCConsts::STORE_TYPE__EVENT_TIMED_OFFER,
                                            FCConsts::STORE_FUNNEL_EVENT_TYPE__STORE_OPEN, nullptr, -1,
                                            Game::InAHomeArea() ? "camp" : "event");
    PopupManager::Show("ModalTimedOffer");
}
void HUD_EventOfferButton::Describe(Fields<HUD_EventOfferButton>& fields) {
    using T = HUD_EventOfferButton;
    fields.Require<&T::Button>().Require<&T::Icon>().Require<&T::TimeLabel>();
    fields.Handler<&T::OnClick>();
}
