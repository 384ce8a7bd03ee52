#pragma once
#include <string>

#include "engine/core/MathTypes.h"

/// The way to the graphics card for any thread, as long as this lives; the threads take turns. What a worker
/// puts there is there for the main thread, which needn't wait for it.
class CardAccess {
public:
    CardAccess();
    ~CardAccess();
    CardAccess(const CardAccess&) = delete;
    CardAccess& operator=(const CardAccess&) = delete;
    /// Of the card, see `Screen::CardNumber`; 0 when this thread can't reach one.
    unsigned Number() const { return m_number; }

private:
    bool m_isMain;
    unsigned m_number = 0;
};

/// The window, or the picture that stands for it when there is no display. Never 0 pixels or 0 dots per inch.
struct Screen {
    static int Width();
    static int Height();
    static float Dpi();
    static float Aspect() { return float(Width()) / float(Height()); }
    /// Opens a window, or without a display an unseen picture of that size. False, with the reason logged,
    /// when there is no way to draw; the game then runs on without pictures.
    static bool Open(int width, int height, bool hidden);
    static void Close();
    static bool IsOpen();
    /// Changes when everything that lived on the graphics card is gone.
    static unsigned CardNumber();
    /// Whether players see it.
    static bool HasWindow();
    static void Resize(int width, int height);  // of a hidden one, for tests and scripts
    /// Writes what was last drawn, as a PNG file or, by its name, a JPEG one.
    static bool Save(const std::string& path);
};
