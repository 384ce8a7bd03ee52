#pragma once
#include <string>
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"
#include "engine/input/Input.h"
#include "engine/script/ScriptLine.h"

/// Plays the game from a text file, line by line:
///
///     wait 1.5                     seconds as the player sees them
///     tap PLACE                    a named button once it accepts taps, a point at once
///     drag PLACE PLACE 0.4         from, to, seconds
///     hold PLACE PLACE 0.4         the same, but keeps the finger down
///     release
///     key escape
///     type "Juniper"
///     wheel 3                      notches, with the mouse in the middle of the window; positive zooms in
///     pinch PLACE 300 100 0.4      two fingers around it: their distance before and after, seconds
///     window 1024 768              the size of the picture
///     pace 20                      frames per second
///     shot camp.png                saves the screen in the folder for pictures; also as .jpg
///     compare camp.jpg             the same; with --expected DIR, fails unless it looks like DIR/camp.jpg
///     compare merge.jpg 4          the same where things move by chance: 4 % of the picture may differ
///     until NAME VALUE 10          waits until a named value is that text, for at most 10 seconds
///     expect NAME VALUE            a text's term works, too: expect dialog Script/VideoDidNotWorkInfo
///     quit
///
/// Any other line is a console command, described where a folder adds it (`Console::AddCommand`); "#" starts
/// a comment. A PLACE is
///
///     Close                        a node of the interface, by its name
///     Settings/Close               or by the end of its path
///     "To the pond"                or by the text that it shows
///     Script/Button_Okay           or by that text's term, which works in every language
///     Buy:3                        the third one that a finger can reach
///     cell 10 5                    what a folder registered with `ScriptLine::AddPlace`
///     640 360                      pixels from the upper left of the window
///
/// A line fails if something covers the named node, so only use pixels for places without a name.
class PlayScript : public Object {
public:
    PlayScript(std::string text, std::string pictureFolder, std::string expectedFolder = "");

    /// Completes with the script; fails with the number of the line that couldn't be done.
    Task<> Play();
    /// Stops the finger. Returns whether it had to be lifted.
    bool Stop();

private:
    /// Returns whether the line could be done. The last attempt says why not.
    Task<bool> Try(size_t index, bool isLast);
    Task<> Do(ScriptLine line);
    Task<> UntilHeard(ScriptLine place);
    void Touch(Vector2 place, TouchPhase phase);
    Task<> Hold(Vector2 from, Vector2 to, double seconds);
    Task<> Lift();
    Task<> Pinch(Vector2 middle, float from, float to, double seconds);

    std::vector<std::string> m_lines;
    std::string m_pictures, m_expected;
    Vector2 m_finger;
    bool m_isDown = false, m_isStopped = false;
};
