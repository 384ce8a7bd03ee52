#include "loot/eggbank/Component_NGUI_EggBankButton.h"

#include <fmt/format.h>

#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "loot/eggbank/Modal_EggBank.h"
#include "reports/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"

using Bank = ZoEggBankManager;

void Component_NGUI_EggBankButton::Describe(Fields<Component_NGUI_EggBankButton>& fields) {
    using T = Component_NGUI_EggBankButton;
    fields.Add<&T::StatusLabel>().Add<&T::UnopenedEggsIndicator>();
    fields.Add<&T::BounceOffMarker>().Add<&T::TapToOpenTip>();
    fields.Add("Icon", &T::m_icon).Handler<&T::Event_Pressed>();
}

void Component_NGUI_EggBankButton::OnLevelReady() {
    m_isInUse = Bank::IsFeatureActive() && !Game::InAwayLevel();
    if (m_isInUse) Bank::S().Updated.Add({this, &Component_NGUI_EggBankButton::OnEggBankUpdated});
    OnEggBankUpdated();
}

void Component_NGUI_EggBankButton::OnEggBankUpdated() {
    Show(GetNode(), m_isInUse && Bank::GetCollectedEggsCount() > 0);
    Show(UnopenedEggsIndicator, Bank::HasUnopenedEggs());
    UpdateStatusLabel();
}

void Component_NGUI_EggBankButton::UpdateStatusLabel() {
    SetText(StatusLabel, Bank::IsFull() ? ScriptLocalization::Script::EggBank_HUD_Ready()
                                        : fmt::format("{}/{}", Bank::GetCollectedEggsCount(), Bank::MaxEggs));
}

void Component_NGUI_EggBankButton::ShowFullStatus() {
    Show(TapToOpenTip, true);
    int mine = ++m_fullStatusCount;  // if several eggs arrive in a row, the last one hides it
    Globals::WaitThenDo(FullStatusShowTime,
                        {this,
                         [=, this] {
                             if (mine == m_fullStatusCount) HideFullStatus();
                         }},
                        true);
}
void Component_NGUI_EggBankButton::HideFullStatus() {
    Show(TapToOpenTip, false);
}

void Component_NGUI_EggBankButton::Event_Pressed() {
    HideFullStatus();
    Modal_EggBank::Open();
    ZoAnalyticsHelper::SendUIEvent("InGame", "EggBank");
}

Ref<Node> Component_NGUI_EggBankButton::Target() {
    Show(GetNode(), m_isInUse);
    return m_isInUse ? m_icon : nullptr;
}
