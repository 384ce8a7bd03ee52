#pragma once
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Map.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Static.h"

class UiLabel;

ENUM(RarityID, NONE, Common, Uncommon, Rare, Epic, Legendary, Mythical, Premium, Event)

/// How rare a kind of object is, and the colours in which labels show it.
class Rarity {
public:
    static constexpr Color Color_RareGray{0.867f, 0.867f, 0.867f, 1}, Color_RareGreen{0.486f, 1, 0.745f, 1},
        Color_RareBlue{0.09f, 0, 1, 1}, Color_RareOrange{1, 0.473f, 0, 1}, Color_RareYellow{1, 0.89f, 0, 1},
        Color_RarePink{1, 0.375f, 0.79f, 1}, Color_RareWhiteBG{0.863f, 0.863f, 0.863f, 0.557f},
        Color_RareBlackBG{0, 0, 0, 0.554f};

    /// None for `NONE`, `Premium` and `Event`.
    static Ptr<const Rarity> Of(RarityID id);

    RarityID Rareness = RarityID::Common;
    std::string m_locKey_Name;
    Color TextColor, TextShadowColor;

    std::string Name() const;
    /// Whether rays turn behind such things.
    bool IsRare() const { return Rareness > RarityID::Uncommon; }
    void FormatRarityLabel(const Ref<UiLabel>& label) const;
    void FormatRarityLabel(const Ref<UiLabel>& label, std::string_view text) const;
    /// Deeper colours for light paper, which need no outline.
    Color ColorOnPaper() const;
    void FormatOnPaper(const Ref<UiLabel>& label) const;

    friend bool operator==(const Rarity& a, const Rarity& b) { return a.Rareness == b.Rareness; }
    friend auto operator<=>(const Rarity& a, const Rarity& b) { return a.Rareness <=> b.Rareness; }
};
