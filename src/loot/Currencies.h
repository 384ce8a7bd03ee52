#pragma once
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "loot/CurrencyID.h"

/// The player's wallet.
class Currencies {
public:
    static int GetCurrencyAmount(CurrencyID currency) { return S().amounts.Get(currency); }
    static void SetCurrencyAmount(CurrencyID currency, int amount) { S().amounts.Set(currency, amount); }

private:
    struct Statics {
        Map<CurrencyID, int> amounts;
    };
    static Statics& S() { return Static<Statics>(); }
};
