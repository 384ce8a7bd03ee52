#pragma once

/// Hooks the reading of input into the frame.
void RegisterInput();
