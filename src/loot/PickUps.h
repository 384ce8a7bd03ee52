#pragma once

/// Coins, stone, gems, chalices and points that lie on the board: a tap sends them to their number on the
/// screen, and there they are credited. Names their behaviours for the tables.
void RegisterPickUps();
