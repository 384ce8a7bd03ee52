#pragma once
#include "engine/core/Callback.h"
#include "engine/core/MathTypes.h"

class DrawnObject;
class Node;
enum class CurrencyID : int;

/// Coins, stone, gems, chalices and points on the board: a tap sends them to their counter on the screen,
/// where they are credited. Registers their behaviours for the tables.
void RegisterPickUps();

/// Sends something else to its counter, where it arrives at once if there is none. False if it can't leave.
bool FlyToCounter(const Ref<DrawnObject>& object, Ref<Node> counter, const Callback<void()>& onArrival);
/// Sends something to the coins, if these have room.
bool PickUpAsCoins(const Ref<DrawnObject>& object, int coins);

/// Collects all coins, stone, gems and chalices on the board for which the wallet has room.
void PickUpAll();

/// Coins or stone. The excess is put on the board, near that place.
void CreditOrPutDown(CurrencyID currency, int amount, Vector2 place);
/// Puts the excess of such a credit on the board; does nothing for 0.
void PutDown(CurrencyID currency, int remainder, Vector2 place);
