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
namespace {
/// The same hue, with its brightness brought into this range.
Color Toned(Color colour, float least, float most) {
    float brightness = 0.3f * colour.r + 0.6f * colour.g + 0.1f * colour.b;
    if (brightness < least) return Lerp(colour, Color(), (least - brightness) / (1 - brightness));
    float share = std::min(most / std::max(brightness, 0.01f), 1.f);
    return {colour.r * share, colour.g * share, colour.b * share, 1};
}
}  // namespace

/// Such labels are on dark plates.
void Rarity::FormatRarityLabel(const Ref<UiLabel>& label) const {
    if (!label) return;
    constexpr float k_darkest = 0.68f;
    TextStyle style = label->Style();
    style.color = Toned(TextColor, k_darkest, 1);
    style.effectColor = style.color == TextColor ? TextShadowColor : Color_RareBlackBG;
    label->SetStyle(style);
}
void Rarity::FormatRarityLabel(const Ref<UiLabel>& label, std::string_view text) const {
    SetText(label, text);
    FormatRarityLabel(label);
}
Color Rarity::ColorOnPaper() const {
    constexpr float k_brightness = 0.34f, k_share = 0.3f;
    constexpr Color k_ink = Color::FromBytes(0x0d, 0x3b, 0x47);
    return Lerp(Toned(TextColor, k_brightness, k_brightness), k_ink, k_share);
}
void Rarity::FormatOnPaper(const Ref<UiLabel>& label) const {
    if (!label) return;
    TextStyle style = label->Style();
    style.color = ColorOnPaper();
    style.effect = TextEffect::None;
    label->SetStyle(style);
}
