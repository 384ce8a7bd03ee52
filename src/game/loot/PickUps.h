#pragma once
#include "engine/core/MathTypes.h"

enum class CurrencyID : int;

/// Coins, stone, gems, chalices and points that lie on the board: a tap sends them to their number on the
/// screen, and there they are credited. Names their behaviours for the tables.
void RegisterPickUps();

/// All that lies on the board flies to the purse, but for what finds no room there.
void PickUpAll();

/// Coins or stone. What finds no room in the store lies on the board, near that place.
void CreditOrPutDown(CurrencyID currency, int amount, Vector2 place);
/// What a credit of coins or stone left over; nothing at 0.
void PutDown(CurrencyID currency, int remainder, Vector2 place);
