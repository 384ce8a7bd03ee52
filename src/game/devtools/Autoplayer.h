#pragma once
#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Ptr.h"
#include "foundation/Singleton.h"

class Cell;
class DrawnObject;
class MatchObjectDefinition;

/// Plays the level that is open as a good player would, move by move, until it is won, and closes what pops
/// up meanwhile. The log says what it does and how long it took, so designers see whether a map can be won
/// and in what time.
///
/// It acts through the same functions as the finger, and knows nothing that a player can't see.
class Autoplayer : public Singleton<Autoplayer> {
public:
    static constexpr float k_secondsPerMove = 1.2f;

    /// Who wants the stars reaches all goals before the level is won. Who is careless gathers what he
    /// selects, and drags it once. Who is plain wants the stars, merges and taps whatever he can on living
    /// land, and sends dragons only where a goal asks for it.
    enum class Manner { Quick, Stars, Careless, Plain };
    /// For so many seconds of play at the most.
    static void Play(float seconds, Manner manner = Manner::Quick);
    /// "playing", "won", "lost", or "late" once the time is over. "idle" where it never played.
    static std::string State();
    /// For which part of his time he found no move.
    static float ShareLookingOn();
    /// And for how many seconds at the most.
    static float LongestLookingOn();
    /// True when it begins to look for a move, false when it has found one or none. That time isn't the
    /// game's.
    static Event<bool>& Searching();

    void Update() override;

private:
    using Things = List<Ref<DrawnObject>>;
    /// What a kind of things is good for in this level.
    enum class Use { Winning, Helpful, Other };
    /// A thing is dragged to a cell, where so many meet then.
    struct Drag {
        Ref<DrawnObject> thing;
        Ref<Cell> to;
        int meeting = 0;
        int healed = 0;  // dead cells
        int beside = 0;  // those that its outcome merges with: two are enough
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
    /// Towards five around one free cell, before anything merges.
    static Drag FindStepToFive(const Things& alike);
    /// Puts beside that merge what its outcome merges with.
    static Drag FindStepToCombo(const Drag& merge);
    bool DragTo(const Drag& drag, const char* what);
    bool Gather(const Drag& drag);
    void Tell(const std::string& what) const;

    std::string m_state = "idle", m_levelID;
    Manner m_manner = Manner::Quick;
    bool m_waitsForFive = false;  // for a goal, he merges no fewer
    /// One after the other: two groups could take from each other without end.
    int m_gathers = 0;
    static constexpr int k_mostGathers = 12;
    float m_looksOnFor = 0, m_longest = 0;  // seconds without a move
    float m_secondsLeft = 0, m_pause = 0, m_popupSeconds = 0;
    int m_moves = 0, m_looks = 0;              // found a move, and looked for one
    List<Ptr<MatchObjectDefinition>> m_menus;  // kinds whose tap only shows something
    Ptr<MatchObjectDefinition> m_gathered;     // the careless one drags it next
    List<Ptr<MatchObjectDefinition>> m_tried;  // in vain, since he last did something
};
