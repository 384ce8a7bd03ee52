#pragma once
#include "engine/core/Node.h"
#include "engine/core/Ref.h"

class UiTouchBox;

/// Tells which presses the player can have meant.
///
/// A press is heard only by what has lain there, in sight and with the same meaning, for as long as a double
/// click takes. So nothing that comes under the finger, or is left there when something goes, hears the
/// second click of two. What a click on the interface, a drag or the back key brought was asked for, and
/// waits only where that click was; what a press on the board brought, or nobody, waits everywhere. Touch
/// boxes know by themselves when they came; who changes what one means, or where it is, says so here.
class UiIntent {
public:
    /// How long a double click takes. 0 until the game says otherwise.
    static void SetSecondsToSee(double seconds);
    /// What lies on the node or below it has just come, or means something else.
    static void Renew(const Node& node);
    /// The same for all that is there: what covered it has gone.
    static void RenewAll();
    /// It has moved: even who brought that about may press where something else was a moment ago.
    static void RenewMoved(const Node& node);
    /// It came by itself, and hears nothing for so many seconds, or those of a double click.
    static void RenewUnasked(const Node& node, double seconds);
    /// Whether the first touch box there would hear a press of the last finger, and for how long already.
    static bool IsHeard(const Node& node, double seconds = 0);
    /// Whether a press there can be meant for what it would meet, be it the board.
    static bool IsMeant(Vector2 pixels);

private:
    friend class UiEvents;
    friend class UiTouchBox;

    static UiIntent& Get();
    // ---- What `UiEvents` tells of ----
    void NoteClick(const Ref<UiTouchBox>& box, Vector2 pixels);
    void NotePressOnBoard();
    void ExpectAll();
    bool IsMeant(Vector2 pixels, const Ref<UiTouchBox>& met) const;

    void Renew(UiTouchBox& box, bool isAskedFor);
    bool IsSecondClick(Vector2 pixels) const;
    bool Hears(const UiTouchBox& box, Vector2 pixels, double seconds = 0) const;

    double m_secondsToSee = 0;
    struct {
        Ref<UiTouchBox> box;  // none once it is gone, or means something else
        Vector2 place;
        double until = 0;  // a second click would have come by then
    } m_click;             // the last one; what comes until then was asked for
};
