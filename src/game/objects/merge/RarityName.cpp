#include "objects/merge/RarityName.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"

void RarityName::Show(const Ref<UiLabel>& label, const MatchObjectDefinition& kind) {
    if (!label) return;
    SetText(label, kind.Name());
    if (!m_plain) m_plain = label->Style();
    label->SetStyle(*m_plain);
    if (kind.Rarity && kind.Rarity->Rareness > RarityID::Common) kind.Rarity->FormatOnPaper(label);
}
