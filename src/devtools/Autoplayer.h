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

    /// For so many seconds of play at the most. Who wants the stars reaches all goals before the level is
    /// won.
    static void Play(float seconds, bool wantsStars = false);
    /// "playing", "won", "lost", or "late" once the time is over. "idle" where it never played.
    static std::string State();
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
    };

    void End(const char* state);
    void ClosePopup();
    bool Move();
    bool OpenFog();
    bool Fight();
    bool Merge(Use use);
    bool Tap(Use use);
    bool SendDragon();

    Use UseOf(const MatchObjectDefinition& kind) const;
    static Drag FindMerge(const Things& alike);
    /// Towards five around one free cell, before anything merges.
    static Drag FindStepToFive(const Things& alike);
    bool DragTo(const Drag& drag, const char* what);
    void Tell(const std::string& what) const;

    std::string m_state = "idle", m_levelID;
    bool m_wantsStars = false;
    float m_secondsLeft = 0, m_pause = 0, m_popupSeconds = 0;
    int m_moves = 0;
    List<Ptr<MatchObjectDefinition>> m_menus;  // kinds whose tap only shows something
};
