#pragma once

/// Registers the components that draw, and draws at the end of every frame.
void RegisterDrawing();
