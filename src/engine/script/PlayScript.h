#pragma once
#include <string>
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

/// Plays the game from a text file, a line at a time:
///
///     wait 1.5                     seconds of the frame clock
///     tap 640 360                  pixels from the upper left of the window
///     drag 300 400 520 400 0.4     from, to, seconds
///     hold 300 400 520 400 0.4     the same, but the finger stays down there
///     release
///     key escape
///     type "Juniper"
///     wheel 3                      notches; positive zooms in
///     pinch 640 360 300 100 0.4    two fingers around a point: their distance before and after, seconds
///     window 1024 768              the size of the picture
///     pace 20                      frames a second
///     shot camp.png                into the folder for pictures
///     until NAME VALUE 10          until a named value is that text, for 10 seconds at the most
///     expect NAME VALUE
///     quit
///
/// Any other line is a console command; "#" begins a remark.
class PlayScript : public Object {
public:
    PlayScript(std::string text, std::string pictureFolder);

    /// Ends with the script; fails with the number of the line that could not be done.
    Task<> Play();

private:
    Task<> Do(std::vector<std::string> words);
    Task<> Hold(Vector2 from, Vector2 to, double seconds);
    Task<> Lift();
    Task<> Pinch(Vector2 middle, float from, float to, double seconds);
    static Vector2 Point(const std::vector<std::string>& words, size_t at);

    std::vector<std::string> m_lines;
    std::string m_pictures;
    Vector2 m_finger;
    bool m_isDown = false;
};
