#pragma once

class Image;

/// The picture of the last frame. While nobody sees it, it is only painted when somebody reads it: a run
/// without a window then costs a tenth.
struct DrawnFrame {
    static void Draw();
    /// Empty before the first frame and without a screen.
    static Image Read();
    /// How often the graphics card is called for it.
    static int BatchCount();
};
