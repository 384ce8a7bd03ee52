#include "worldmap/book/BreedHeads.h"

#include <algorithm>

#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiSprite.h"
#include "objects/PrefabDB.h"
#include "ui/Silhouette.h"
#include "ui/ToggleDisabledToast.h"
#include "worldmap/DragonBreedLoader.h"

void BreedHead::Describe(Fields<BreedHead>& fields) {
    fields.Require<&BreedHead::Sprite>().Add<&BreedHead::Indicate>().Add<&BreedHead::Lock>();
    fields.Handler<&BreedHead::OnTap>();
}
void BreedHead::ShowHead(const DragonHead& head, const BreedHeadsDefinition& choice) {
    bool canChoose = choice.IsUnlock(head.id);
    m_chain = head.id;
    Sprite->SetSprite(PrefabDB::GetSpriteFromSpriteReference("Icon/" + head.img));
    ShowKnown(Sprite, canChoose);
    GetComponent<UiButton>()->SetUsable(canChoose || !choice.Conf.ButtonDisabledWhenLocked);
    GetComponent<ToggleDisabledToast>()->ToastString = choice.WhyLocked;
    Show(Lock, !canChoose && choice.Conf.ShowLockSprite);
    Show(Indicate, choice.IsMergeable && choice.IsMergeable(head.id));
}
void BreedHead::OnTap() {
    GetComponentInParent<BreedHeads>()->Choose(m_chain);
}

void BreedHeads::Describe(Fields<BreedHeads>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&BreedHeads::Heads>();
}
void BreedHeads::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto choice = definition.As<BreedHeadsDefinition>();
    if (!choice) return;
    std::vector<DragonHead> heads = DragonBreedLoader::S().HeadList.Items();
    std::erase_if(heads, [&](const DragonHead& head) {
        return (head.isHidden || choice->Conf.HideLockedIcon) && !choice->IsUnlock(head.id);
    });
    std::ranges::stable_sort(heads, {}, [&](const DragonHead& head) { return !choice->IsUnlock(head.id); });
    FillRows<BreedHead>(Heads, "BreedHead", heads,
                        [&](BreedHead& row, const DragonHead& head) { row.ShowHead(head, *choice); });
}
void BreedHeads::Choose(const std::string& chain) {
    auto choice = m_definition.As<BreedHeadsDefinition>();
    if (!choice) return;
    ConfirmButtonPressed();
    choice->onClickAction(chain);
}
