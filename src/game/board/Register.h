#pragma once

/// Names the components of the board, its camera and its fog.
void RegisterBoard();
/// In the developer's panel: land, dragon power and the saved camp.
void AddBoardOptions();
