#pragma once
#include "core/game/TableValues.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "loot/CurrencyID.h"

/// The player's wallet.
class Currencies {
public:
    static int GetCurrencyAmount(CurrencyID currency) { return S().amounts.Get(currency); }
    static int GetCurrencyCap(CurrencyID currency) { return TableValues::Get().BaseStorageOf(currency); }
    static void SetCurrencyAmount(CurrencyID currency, int amount) { S().amounts.Set(currency, amount); }
    /// False, and nothing is taken, when there isn't as much.
    static bool TryCharge(CurrencyID currency, int amount) {
        int left = GetCurrencyAmount(currency) - amount;
        if (amount < 0 || left < 0) return false;
        SetCurrencyAmount(currency, left);
        return true;
    }

private:
    struct Statics {
        Map<CurrencyID, int> amounts;
    };
    static Statics& S() { return Static<Statics>(); }
};
