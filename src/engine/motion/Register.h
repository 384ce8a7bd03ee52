#pragma once

/// Registers the components that move things, and hooks tweens into the frame.
void RegisterMotion();
