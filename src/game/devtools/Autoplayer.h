#pragma once
#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Ptr.h"
#include "foundation/Singleton.h"

class Cell;
class DrawnObject;
class MatchObjectDefinition;

/// Plays the current level as a good player would, move by move, until it is won, and closes
/// popups on the way. The log shows its moves and the time taken, so designers see whether a map
/// can be won, and how quickly.
///
/// It acts through the same functions as the finger, and only knows what a player can see.
class Autoplayer : public Singleton<Autoplayer> {
public:
    static constexpr float k_secondsPerMove = 1.2f;

    /// `Stars` reaches all goals before winning the level. `Careless` gathers what it selects, and drags it
    /// once. `Plain` goes for the stars, merges and taps whatever it can on living land, and only sends
    /// dragons where a goal needs it.
    enum class Manner { Quick, Stars, Careless, Plain };
    /// For at most that many seconds of play.
    static void Play(float seconds, Manner manner = Manner::Quick);
    /// "playing", "won", "lost", or "late" when the time is up. "idle" if it never played.
    static std::string State();
    /// The share of time in which it found no move.
    static float ShareLookingOn();
    /// The longest such period, in seconds.
    static float LongestLookingOn();
    /// True when it starts to look for a move, false when it has finished. This time isn't the game's own.
    static Event<bool>& Searching();

    void Update() override;

private:
    using Things = List<Ref<DrawnObject>>;
    /// What a kind is good for in this level.
    enum class Use { Winning, Helpful, Other };
    /// A thing to drag to a cell, and how many then meet there.
    struct Drag {
        Ref<DrawnObject> thing;
        Ref<Cell> to;
        int meeting = 0;
        int healed = 0;  // dead cells
        int beside = 0;  // things that its result can merge with: two are enough
        int Worth() const { return 2 * meeting + healed + (beside >= 2 ? 3 : beside); }
    };

    void End(const char* state);
    void ClosePopup();
    bool Move();
    bool MoveForGoals();
    bool MoveCarelessly();
    bool OpenFog();
    bool Fight();
    bool Merge(Use use);
    bool Combine();
    bool MergeDragons();
    bool Tap(Use use);
    bool SendDragon();

    bool WantsStars() const { return m_manner == Manner::Stars || m_manner == Manner::Plain; }
    bool WinsTooEarly(const MatchObjectDefinition& kind) const;
    Use UseOf(const MatchObjectDefinition& kind) const;
    Drag FindMerge(const Things& alike) const;
    /// Prepares a merge of five around one free cell, before anything merges.
    static Drag FindStepToFive(const Things& alike);
    /// Puts things next to that merge which its result can merge with.
    static Drag FindStepToCombo(const Drag& merge);
    bool DragTo(const Drag& drag, const char* what);
    bool Gather(const Drag& drag);
    void Tell(const std::string& what) const;

    std::string m_state = "idle", m_levelID;
    Manner m_manner = Manner::Quick;
    bool m_waitsForFive = false;  // a goal needs five, so it doesn't merge fewer
    /// Limits gathering, or two groups could take things from each other forever.
    int m_gathers = 0;
    static constexpr int k_mostGathers = 12;
    float m_looksOnFor = 0, m_longest = 0;  // seconds without a move
    float m_secondsLeft = 0, m_pause = 0, m_popupSeconds = 0;
    int m_moves = 0, m_looks = 0;              // how often it found a move, and how often it looked
    List<Ptr<MatchObjectDefinition>> m_menus;  // kinds whose tap only shows something
    Ptr<MatchObjectDefinition> m_gathered;     // `Careless` drags this next
    List<Ptr<MatchObjectDefinition>> m_tried;  // without success, since the last move
};
