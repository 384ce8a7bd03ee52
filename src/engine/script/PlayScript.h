#pragma once
#include <string>
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"
#include "engine/input/Input.h"
#include "engine/script/ScriptLine.h"

/// Plays the game from a text file, a line at a time:
///
///     wait 1.5                     seconds as the player sees them
///     tap PLACE                    a button by its name once it hears of it, a point at once
///     drag PLACE PLACE 0.4         from, to, seconds
///     hold PLACE PLACE 0.4         the same, but the finger stays down there
///     release
///     key escape
///     type "Juniper"
///     wheel 3                      notches, the mouse in the middle of the window; positive zooms in
///     pinch PLACE 300 100 0.4      two fingers around it: their distance before and after, seconds
///     window 1024 768              the size of the picture
///     pace 20                      frames a second
///     shot camp.png                into the folder for pictures; also as .jpg
///     until NAME VALUE 10          until a named value is that text, for 10 seconds at the most
///     expect NAME VALUE            a text also by its term: expect dialog Script/VideoDidNotWorkInfo
///     quit
///
/// Any other line is a console command, explained where a folder adds it (`Console::AddCommand`); "#" begins
/// a remark. A PLACE is
///
///     Close                        a node of the interface by its name
///     Settings/Close               or the end of its path
///     "To the pond"                or the text that it shows
///     Script/Button_Okay           or the term of that text, which is there in any language
///     Buy:3                        the third that a finger reaches
///     cell 10 5                    what a folder registered with `ScriptLine::AddPlace`
///     640 360                      pixels from the upper left of the window
///
/// A line fails when something covers what it names, so pixels are only for places where nothing has a name.
class PlayScript : public Object {
public:
    PlayScript(std::string text, std::string pictureFolder);

    /// Ends with the script; fails with the number of the line that could not be done.
    Task<> Play();
    /// The finger does nothing more. Answers whether it had to let go.
    bool Stop();

private:
    /// Answers whether the line could be done. The last try says why not.
    Task<bool> Try(size_t index, bool isLast);
    Task<> Do(ScriptLine line);
    Task<> UntilHeard(ScriptLine place);
    void Touch(Vector2 place, TouchPhase phase);
    Task<> Hold(Vector2 from, Vector2 to, double seconds);
    Task<> Lift();
    Task<> Pinch(Vector2 middle, float from, float to, double seconds);

    std::vector<std::string> m_lines;
    std::string m_pictures;
    Vector2 m_finger;
    bool m_isDown = false, m_isStopped = false;
};
