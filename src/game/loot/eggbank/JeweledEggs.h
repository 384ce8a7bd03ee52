#pragma once

/// Jewelled eggs on the board: a tap sends one to the egg bank. Registers their behaviours for the tables.
void RegisterJeweledEggs();
