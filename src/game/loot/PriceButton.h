#pragma once
#include "data/CurrencyID.h"
#include "engine/core/Callback.h"
#include "engine/core/Ref.h"

class UiLabel;

/// A price on a button, which is grey if the player can't afford it. Prices without a currency are paid
/// in the level's points.
struct PriceButton {
    static void Show(const Ref<UiLabel>& amount, int price, bool canPay);
    static void Show(const Ref<UiLabel>& amount, CurrencyID currency, int price);
    static bool CanPay(CurrencyID currency, int price);
    static void TellTooDear(CurrencyID currency);
    /// Asks for confirmation before paying, if the player can afford it.
    static void AskToPay(CurrencyID currency, int price, const char* nameTerm, Callback<void()> onYes);
};
