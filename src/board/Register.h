#pragma once

/// Names the components of the board, its camera and its fog.
void RegisterBoard();
