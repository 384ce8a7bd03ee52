#pragma once

/// Hooks the network into the frame.
void RegisterNet();
