#include "commerce/gold/CurrencyAmounts.h"

#include "commerce/PremiumCurrencyPackDefinition.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "foundation/GlobalHelpers.h"
#include "loot/Currencies.h"

List<CurrencyAmount> CurrencyAmount::Of(const PremiumCurrencyPackDefinition& pack, bool withTwiceTheGems) {
    using enum CurrencyID;
    if (pack.IsMonthCard())
        return {
            {Premium, pack.DailyRewards[0]}, {Sliver, pack.DailyRewards[1]}, {Energy, pack.DailyRewards[2]}};
    return {{Premium, pack.NumberOfGems * (withTwiceTheGems ? 2 : 1)},
            {Sliver, pack.NumberOfSliver},
            {Copper, pack.NumberOfCopper},
            {Steam, pack.GoldenGear},
            {EggStorage, pack.SilverGear},
            {Orbs, pack.CopperGear}};
}

void CurrencyAmounts::Place::Describe(Fields<Place>& fields) {
    fields.Add("Node", &Place::node).Add("Icon", &Place::icon).Add("Amount", &Place::amount);
}
void CurrencyAmounts::Describe(Fields<CurrencyAmounts>& fields) {
    fields.Require("Places", &CurrencyAmounts::m_places);
}

void CurrencyAmounts::Show(List<CurrencyAmount> amounts) {
    amounts.RemoveAll([](const CurrencyAmount& each) { return each.amount <= 0; });
    for (int i = 0; i < int(m_places.size()); ++i) {
        const Place& place = m_places[size_t(i)];
        bool isUsed = i < amounts.Count();
        ::Show(place.node, isUsed);
        if (!isUsed) continue;
        SetSprite(place.icon, Currencies::CurrencyIconSprite(amounts[i].currency));
        std::string amount = GlobalHelpers::FormatWithCommas(amounts[i].amount);
        SetText(place.amount,
                amounts[i].isCap ? Format(Localization::Get("Misc/AtMost"), amount) : "+" + amount);
    }
}
