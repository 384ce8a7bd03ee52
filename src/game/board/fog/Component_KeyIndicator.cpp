#include "board/fog/Component_KeyIndicator.h"

#include "board/grid/Board.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "objects/merge/MatchObjectDefinition.h"

void Component_KeyIndicator::Describe(Fields<Component_KeyIndicator>& fields) {
    using K = Component_KeyIndicator;
    fields.Add<&K::aliveColor>()
        .Add<&K::deadColor>()
        .Add<&K::spriteRenderer>()
        .Add<&K::particleSystem>()
        .Add<&K::pendingUnlockParticles>();
}

void Component_KeyIndicator::MakeDead() {
    if (spriteRenderer) spriteRenderer->SetColor(deadColor);
    Show(particleSystem, false);
}
void Component_KeyIndicator::MakeAlive() {
    if (spriteRenderer) spriteRenderer->SetColor(aliveColor);
    Show(particleSystem, true);
}
void Component_KeyIndicator::ValidUnlockPending() {
    Show(pendingUnlockParticles, true);
}
void Component_KeyIndicator::ValidUnlockPending_Ended() {
    Show(pendingUnlockParticles, false);
}

void Component_KeyIndicator::ShowInfoPopup() {
    Destroy(m_note);
    m_note = Board::CreateInWorldUI("NGUI_InWorld_KeyObject_Popup", GetNode()->Position());
    if (Ref<Node> name = m_note ? m_note->Find("Note/Name") : nullptr)
        SetText(name->GetComponent<UiLabel>(), key ? key->Name() : "");
}
