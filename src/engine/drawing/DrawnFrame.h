#pragma once

class Image;

/// The picture of the last frame. If nobody sees it, it is only painted when it is read: this makes a run
/// without a window ten times faster.
struct DrawnFrame {
    static void Draw();
    /// Empty before the first frame, or without a screen.
    static Image Read();
    /// How many calls to the graphics card it takes.
    static int BatchCount();
};
