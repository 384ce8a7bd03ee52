#pragma once

class Image;

/// What a frame is drawn into. The window shows a copy, so that the last frame can be saved at any time.
struct Canvas {
    /// Makes the canvas as large as the screen, and empties it. False without a screen.
    static bool Begin();
    static void Show();
    static Image Read();
    /// Tells one opened screen from the next: what lives on the graphics card goes with its screen. 0 when
    /// none is open.
    static unsigned ScreenNumber();
};
