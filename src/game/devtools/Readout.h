#pragma once

/// For developers: shows lines in the corner of the screen, each with its own switch: the camera's position,
/// frames per second, and so on.
void ShowReadout();

struct ReadoutOptions {
    bool showsFrameRate = false;
};
