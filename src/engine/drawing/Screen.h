#pragma once
#include <string>

#include "engine/core/MathTypes.h"

class Image;

/// Access to the graphics card from any thread while this exists; threads take turns. Whatever a worker puts
/// there is ready for the main thread, which needn't wait.
class CardAccess {
public:
    CardAccess();
    ~CardAccess();
    CardAccess(const CardAccess&) = delete;
    CardAccess& operator=(const CardAccess&) = delete;
    /// The card's number, see `Screen::CardNumber`; 0 if this thread can't reach one.
    unsigned Number() const { return m_number; }

private:
    bool m_isMain;
    unsigned m_number = 0;
};

/// The window, or the hidden picture that replaces it in headless runs. Never 0 pixels or 0 dots per inch.
struct Screen {
    static int Width();
    static int Height();
    static float Dpi();
    static float Aspect() { return float(Width()) / float(Height()); }
    /// The size of a new window on a screen with that much room, and the corner where its borders begin.
    static Rect PlaceIn(Rect room, float width, float height);
    /// Opens a window, or a hidden picture of that size. If that is impossible, logs the reason and returns
    /// false; a headless game then runs without pictures.
    static bool Open(int width, int height, bool hidden);
    static void Close();
    static bool IsOpen();
    /// Changes when everything on the graphics card has been lost.
    static unsigned CardNumber();
    /// Whether players can see it.
    static bool HasWindow();
    static void SwitchFullScreen();
    /// Has the next start maximise the window, or fill the screen, if it does so now.
    static void Remember();
    /// The picture for the title bar and the task bar. Wayland desktops ignore it.
    static void SetIcon(const Image& icon);
    static void Resize(int width, int height);  // only for hidden ones, for tests and scripts
    /// Writes the last picture as a PNG file or, depending on its name, a JPEG file.
    static bool Save(const std::string& path);
};
