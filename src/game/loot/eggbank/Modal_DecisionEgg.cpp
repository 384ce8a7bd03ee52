#include "loot/eggbank/Modal_DecisionEgg.h"

#include "core/game/Game.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "fx/motion/Tween.h"
#include "level/Level.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "sound/AudioManager.h"
#include "ui/Ticket.h"

using Decision = ZoDecisionEggManager;

// ---- A choice ----

void Component_DecisionEggSelection::Describe(Fields<Component_DecisionEggSelection>& fields) {
    using T = Component_DecisionEggSelection;
    fields.Add<&T::Slot>().Add<&T::SpinningRays>();
    fields.Add<&T::SelectionBackground>().Add("Ticket", &T::m_ticket);
    fields.Add<&T::ItemIcon>().Add<&T::Title>().Add<&T::Rarity>();
    fields.Handler<&T::OnClick>();
}

void Component_DecisionEggSelection::UpdateItem() {
    std::string name = Decision::GetEgg(Slot);
    Ptr<MatchObjectDefinition> kind = name.empty() ? nullptr : MatchObjectDefinition::Find(name);
    Show(GetNode(), bool(kind));
    if (!kind) return;
    SetText(Title, kind->Name());
    SetText(Rarity, kind->Rarity ? kind->Rarity->Name() : "");
    if (ItemIcon) ItemIcon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(name));
    OnSelectionUpdated();
}

void Component_DecisionEggSelection::OnSelectionUpdated() {
    bool isSelected = Decision::S().SelectedSlot == Slot;
    if (m_ticket) m_ticket->SetKind(isSelected ? TicketKind::Gold : TicketKind::Plain);
    Show(SelectionBackground, isSelected);
    Show(SpinningRays, isSelected);
}

void Component_DecisionEggSelection::OnClick() {
    ZoAnalyticsHelper::SendEggBankEvent("select", Game::S().CurrentLevel->ID,
                                        MatchObjectDefinition::Find(Decision::GetEgg(Slot)), -1);
    Decision::Select(Slot);
    AudioManager::Play("SelectedEgg");
    Tween::PunchScale(GetNode(), "PunchDecisionSlot", 1, 0.1f);
}

// ---- The dialog ----

void Modal_DecisionEgg::Describe(Fields<Modal_DecisionEgg>& fields) {
    using T = Modal_DecisionEgg;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Add("Choices", &T::m_choices).Add<&T::OkayButton>();
    fields.Handler<&T::OnConfirmClick>();
}

void Modal_DecisionEgg::Open(Ref<ZoEggBankItemDefinition> egg) {
    Decision::S().ProcessedEgg = egg;
    PopupManager::Show("Modal_DecisionEgg");
}

void Modal_DecisionEgg::Awake() {
    Decision::S().Updated.Add({this, &Modal_DecisionEgg::OnSelectionUpdated});
}
void Modal_DecisionEgg::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    for (const auto& choice : m_choices) choice->UpdateItem();
    OnSelectionUpdated();
    AudioManager::Play("SFX_ShortCelebration_4");
}

void Modal_DecisionEgg::OnSelectionUpdated() {
    for (const auto& choice : m_choices) choice->OnSelectionUpdated();
    Show(OkayButton, Decision::S().SelectedSlot != EggContentSlot::None);
}

void Modal_DecisionEgg::OnConfirmClick() {
    if (!Decision::Submit()) return;
    AudioManager::Play("ConfirmEggDecision");
    CloseButtonPressed();
}
