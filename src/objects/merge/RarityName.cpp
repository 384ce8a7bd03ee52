#include "objects/merge/RarityName.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"

void RarityName::Show(const Ref<UiLabel>& label, const MatchObjectDefinition& kind) {
    if (!label) return;
    SetText(label, kind.Name());
    if (!m_plain) m_plain = label->Style();
    TextStyle style = *m_plain;
    bool isSpecial = kind.Rarity && kind.Rarity->Rareness > RarityID::Common;
    if (isSpecial) {
        style.effect = TextEffect::Outline8;  // light colours are lost on the paper
        style.effectDistance = {2, 2};
    }
    label->SetStyle(style);
    if (isSpecial) kind.Rarity->FormatRarityLabel(label);
}
