#pragma once

/// Names the components that draw, and draws at the end of every frame.
void RegisterDrawing();
/// How often the graphics card was called for the last frame.
int DrawCallsOfLastFrame();
