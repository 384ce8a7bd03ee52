#pragma once
#include "engine/core/Node.h"
#include "engine/core/Ref.h"

class UiTouchBox;

/// Tells which presses the player can have meant.
///
/// A press is only heard by something that has been there, visible and with the same meaning, for as long as
/// a double click takes. So nothing that appears under the finger, or is uncovered there, gets the second
/// click. Results of a click on the interface, a drag or the back key were asked for, and only wait in the
/// place of that click; results of a press on the board, or of nothing, wait everywhere. Touch boxes notice
/// when they appear; code that changes a box's meaning or place must say so here.
class UiIntent {
public:
    /// How long a double click takes. 0 until the game sets it.
    static void SetSecondsToSee(double seconds);
    /// Everything at and below the node has just appeared, or changed its meaning.
    static void Renew(const Node& node);
    /// The same for everything on the screen, after something that covered it has gone.
    static void RenewAll();
    /// It has moved: even players who caused this may press where something else was a moment ago.
    static void RenewMoved(const Node& node);
    /// It appeared by itself, and ignores presses for that many seconds, and at least for a double click.
    static void RenewUnasked(const Node& node, double seconds);
    /// Call it for each click on something that the device shows over the game, such as a question. The click
    /// may close it; a second one there isn't meant for the game.
    static void NoteClickOnDevice(Vector2 pixels);
    /// Whether the first touch box there would accept the last finger's press, and has done so for that long.
    static bool IsHeard(const Node& node, double seconds = 0);
    /// Whether a press there can be meant for what it would hit, including the board.
    static bool IsMeant(Vector2 pixels);
    /// Whether the last press was on the board, so that the next one may be meant for it, too.
    static bool IsPlayerOnBoard();

private:
    friend class UiEvents;
    friend class UiTouchBox;

    static UiIntent& Get();
    // ---- Called by `UiEvents` ----
    void NoteClick(const Ref<UiTouchBox>& box, Vector2 pixels);
    void NotePressOnBoard();
    void ExpectAll();
    bool IsMeant(Vector2 pixels, const Ref<UiTouchBox>& met) const;

    void Renew(UiTouchBox& box, bool isAskedFor);
    bool IsSecondClick(Vector2 pixels) const;
    bool Hears(const UiTouchBox& box, Vector2 pixels, double seconds = 0) const;

    double m_secondsToSee = 0;
    struct {
        Ref<UiTouchBox> box;  // none once it is gone, or has changed its meaning
        Vector2 place;
        double until = 0;  // by then, a second click would have come
    } m_click;             // the last click; its results until then were asked for
    bool m_isOnBoard = false;
};
