#pragma once
#include "data/CurrencyID.h"
#include "engine/core/Component.h"
#include "engine/core/List.h"

class PremiumCurrencyPackDefinition;
class UiLabel;
class UiSprite;

struct CurrencyAmount {
    CurrencyID currency{};
    int amount = 0;
    bool isCap = false;  // the amount is capacity, not currency

    /// Everything that a product gives; for month cards the daily gifts, and how many more chalices fit.
    static List<CurrencyAmount> Of(const PremiumCurrencyPackDefinition& pack, bool withTwiceTheGems = false);
};

/// Shows all amounts except 0, each with its icon, as far as the template has room.
class CurrencyAmounts : public Component {
public:
    void Show(List<CurrencyAmount> amounts);
    static void Describe(Fields<CurrencyAmounts>& fields);

private:
    struct Place {
        Ref<Node> node;
        Ref<UiSprite> icon;
        Ref<UiLabel> amount;
        static void Describe(Fields<Place>& fields);
    };
    std::vector<Place> m_places;
};
