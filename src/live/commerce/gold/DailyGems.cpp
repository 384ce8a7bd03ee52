#include "commerce/gold/DailyGems.h"

#include "commerce/gold/DailyPass.h"
#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "reports/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/HUDButtonSpotManager.h"

using Dialog = Component_NGUI_ModalCollectDailyGems;
namespace Texts = ScriptLocalization::Script;

void Dialog::Describe(Fields<Component_NGUI_ModalCollectDailyGems>& fields) {
    using T = Dialog;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::BodyText>().Require<&T::Label_PlusGems>();
    fields.Add<&T::Label_Countdown>();
    fields.Add<&T::Label_ComeBackTomorrow>();
    fields.Add<&T::Label_CollectionComplete>();
    fields.Add<&T::m_burstParticlesInFrontOfThis>();
    fields.Handler<&T::Event_OkayClicked>();
}

void Dialog::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    m_isGiven = definition.As<DailyGemsDefinition>()->IsGiven;
    const std::optional<DailyPass>& pass = DailyPass::Instance();
    if (!pass)
        return ReportFault(
            "Trying to set info for a Daily Dragon Gems collect window, but DailyPass.Instance is null.");
    SetText(BodyText, Format(Texts::Dialog_CollectDailyGems_Body(), pass->DaysCollected, pass->DaysMissed(),
                             pass->DaysLeftToCollect));
    SetText(Label_PlusGems, "+" + std::to_string(pass->GemsPerDay));
    Show(Label_CollectionComplete, pass->DaysLeftToCollect < 1);
    Update();
}

/// Counts down to the next gift, which may arrive while the player is watching.
void Dialog::Update() {
    const std::optional<DailyPass>& pass = DailyPass::Instance();
    bool isWaiting = pass && pass->DaysLeftToCollect > 0 && !pass->HasGemsToCollectToday();
    Show(Label_ComeBackTomorrow, isWaiting);
    Show(Label_Countdown, isWaiting);
    DateTime now = DateTime::UtcNow();
    SetText(Label_Countdown,
            Format(Texts::MonCardTimeTips(), TimeSpans::Format(now.Date().AddDays(1).SecondsSince(now))));
}

void Dialog::Start() {
    if (!m_isGiven) return;
    Globals::CreateParticlesOverUI("ParticleRoot_GemPurchase", m_burstParticlesInFrontOfThis, GetNode());
    HUDButtonSpotManager::UpdateButtonVisibility();
}

void Dialog::Event_OkayClicked() {
    ZoAnalyticsHelper::SendUIEvent("Okay", "CollectDaily");
    CloseButtonPressed();
}
