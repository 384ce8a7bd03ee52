#pragma once

/// Names the engine's components and hooks its modules into the frame.
void RegisterEngine();
