#pragma once

/// Lines in the corner of the screen, each with a switch of its own: where the camera is, how many frames a
/// second has. From now on; for developers.
void ShowReadout();

struct ReadoutOptions {
    bool showsFrameRate = false;
};
