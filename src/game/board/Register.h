#pragma once

/// Names the components of the board, its camera and its fog.
void RegisterBoard();
/// Adds land, dragon power and the saved camp to the developer panel.
void AddBoardOptions();
