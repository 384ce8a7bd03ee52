#pragma once
#include "engine/core/Ptr.h"
#include "ui/popups/ModalDialogDefinition.h"

class PremiumCurrencyPackDefinition;

/// A product that somebody is about to buy, for the question.
struct BoughtItemInfo {
    std::string PrefabName;  // its picture
    int Copper = 0;          // that it gives
    std::string PrefabTitle;
    std::string PrefabBody;  // instead of the title
};

class BoughtGemsPopupDefinition : public ModalDialogDefinition {
public:
    /// Tells what came of a product that was paid for.
    BoughtGemsPopupDefinition(Ptr<const PremiumCurrencyPackDefinition> pack, bool firstDouble,
                              Callback<void(bool)> close = {});
    /// Asks whether to buy it, and gives the answer once.
    BoughtGemsPopupDefinition(BoughtItemInfo info, Callback<void(bool)> close);

    Ptr<const PremiumCurrencyPackDefinition> Defintion;
    bool FirstDouble = false;
    BoughtItemInfo ItemInfo;
    Callback<void(bool)> Close;
};
