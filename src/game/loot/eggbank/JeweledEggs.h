#pragma once

/// Jewelled eggs on the board: a tap sends one into the egg bank. Names their behaviours for the tables.
void RegisterJeweledEggs();
