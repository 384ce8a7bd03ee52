#include "objects/merge/Rarity.h"

#include <algorithm>

#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"

Ptr<const Rarity> Rarity::Of(RarityID id) {
    static const Rarity rarities[] = {
        {RarityID::Common, "Script/Rarity_Common", Color_RareGray, Color_RareBlackBG},
        {RarityID::Uncommon, "Script/Rarity_Uncommon", Color_RareGreen, Color_RareBlackBG},
        {RarityID::Rare, "Script/Rarity_Rare", Color_RareBlue, Color_RareWhiteBG},
        {RarityID::Epic, "Script/Rarity_Epic", Color_RareOrange, Color_RareBlackBG},
        {RarityID::Legendary, "Script/Rarity_Legendary", Color_RareYellow, Color_RareBlackBG},
        {RarityID::Mythical, "Script/Rarity_Mythical", Color_RarePink, Color_RareBlackBG}};
    int index = int(id) - int(RarityID::Common);
    return index >= 0 && index < int(std::size(rarities)) ? &rarities[index] : nullptr;
}

std::string Rarity::Name() const {
    return Localization::Get(m_locKey_Name);
}
void Rarity::FormatRarityLabel(const Ref<UiLabel>& label) const {
    if (!label) return;
    TextStyle style = label->Style();
    style.color = TextColor;
    style.effectColor = TextShadowColor;
    label->SetStyle(style);
}
void Rarity::FormatRarityLabel(const Ref<UiLabel>& label, std::string_view text) const {
    SetText(label, text);
    FormatRarityLabel(label);
}
void Rarity::FormatOnPaper(const Ref<UiLabel>& label) const {
    if (!label) return;
    constexpr float k_brightest = 0.4f, k_share = 0.25f;
    constexpr Color k_ink = Color::FromBytes(0x0d, 0x3b, 0x47);
    float brightness = 0.3f * TextColor.r + 0.6f * TextColor.g + 0.1f * TextColor.b;
    float deeper = std::min(k_brightest / std::max(brightness, 0.01f), 1.f);
    TextStyle style = label->Style();
    style.color = Lerp({TextColor.r * deeper, TextColor.g * deeper, TextColor.b * deeper, 1}, k_ink, k_share);
    style.effect = TextEffect::None;
    label->SetStyle(style);
}
