#pragma once
#include "data/CurrencyID.h"
#include "engine/core/Callback.h"
#include "engine/core/Ref.h"

class UiLabel;

/// A price on a button, which is grey while the player hasn't so much. Prices without a currency are paid in
/// the level's points.
struct PriceButton {
    static void Show(const Ref<UiLabel>& amount, int price, bool canPay);
    static void Show(const Ref<UiLabel>& amount, CurrencyID currency, int price);
    static bool CanPay(CurrencyID currency, int price);
    static void TellTooDear(CurrencyID currency);
    /// The question before it is paid, if the player has so much.
    static void AskToPay(CurrencyID currency, int price, const char* nameTerm, Callback<void()> onYes);
};
