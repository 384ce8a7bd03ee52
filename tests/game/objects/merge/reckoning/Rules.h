#pragma once
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/MathTypes.h"

/// How merging works, told a second time, like the rules of a board game. It only knows how cells are placed
/// on the screen, nothing else of the game's code. Rules.cpp is the page to read, in the order of a drop.
namespace reckoning {

struct Kind {
    std::string name;
    int width = 1, height = 1;
    std::string becomes = "";             // when three merge; empty if it doesn't merge
    std::vector<std::string> gives = {};  // the merge also gives these
    bool givesOnlyThese = false;          // instead of what it becomes
    bool isEgg = false;
    bool isMovable = true;
};

/// A block of cells, identified by the lower left one.
struct Place {
    int x = 0, y = 0, width = 1, height = 1;

    int Right() const { return x + width - 1; }
    int Top() const { return y + height - 1; }
    /// As the player sees the board.
    Vector2 Center() const;
    bool operator==(const Place&) const = default;
};

struct Thing {
    const Kind* kind;
    int number;  // in the order in which the things were created
    enum { Rests, Glides, IsClaimed, Merges, IsGone } state = Rests;
    std::optional<Place> lies = {};     // the cells reserved for it, wherever it glides
    std::optional<Place> goal = {};     // where it glides to, or has arrived
    Vector2 position = {};              // on its way
    bool isFixed = false;               // the player wants it to stay there
    bool isOrnament = false;            // the player only wants to look at it
    bool isHeld = false;                // by the player
    bool followsPlayer = false;         // it glides to where the player wants it
    bool looksAround = false;           // for others to merge with, once it rests
    std::vector<Thing*> partners = {};  // the things that it has claimed for a merge
    Thing* leader = nullptr;            // the thing that has claimed it
    Thing* wantedBy = nullptr;          // the thing that looked for it before it had arrived
    int combo = 0;                      // number of successive merges that led to it
    const Thing* origin = nullptr;      // the thing that led the first of them
};

struct Cell {
    bool isLand = true, isDead = false, heals = false;
    Thing* thing = nullptr;
    Thing* onTop = nullptr;  // was dropped on another one of its kind, to merge with it
};

/// The player's settings.
struct Options {
    bool mergesOnlyOnTop = false;   // things next to others of their kind wait
    bool eggsNeedFive = false;      // in the camp; this includes dragons
    bool mergesOnlyByHand = false;  // nothing continues to merge by itself

    bool operator==(const Options&) const = default;
};

struct Yield {
    int things, leftOver;
};
/// The result of merging this many at once.
Yield YieldOf(int inputs);
/// Some things, such as dragons, need no cell and hover anywhere. Returns how many are in the group of the
/// first one, including itself.
int CountHovering(std::vector<Place> cells);

class Rules {
public:
    /// Says which of the allowed places the game has drawn.
    using Chance = std::function<Place(const Thing&, const std::vector<Place>& allowed)>;

    Rules(int width, int height, const std::vector<Kind>& kinds, Options options, Chance draw);
    /// None outside the land.
    Cell* CellAt(int x, int y);
    Thing& Add(const std::string& kind, Place place);

    bool CanBeTaken(const Thing& thing);
    void Carry(Thing& thing, Place place);
    void LetGo(Thing& thing);
    /// Advances by a sixtieth of a second.
    void PassTime();
    bool IsAtRest() const;

    std::deque<Thing> things;
    std::vector<std::string> bubbles;  // their contents
    std::map<std::string, int> told;   // the actions that goals count, by name

private:
    // What merges.
    void GoTo(Thing& thing, Place place);
    void TakeGoal(Thing& thing);
    bool FindPartners(Thing& leader);
    bool IsOnTopOfLike(const Thing& thing);
    void ClaimAround(Place place, Thing& leader);
    void ReleasePartners(Thing& leader);
    void LookAround(Thing& thing);
    void Arrive(Thing& thing);

    // What follows from it.
    void PushOthersAway(Thing& thing);
    void SendBack(Thing& thing);
    void GoToAnyOf(const std::vector<Place>& allowed, Thing& thing);
    void StartMerge(Thing& leader);
    void FinishMerge(Thing& leader);
    Thing* Create(const std::string& name, const Thing& leader);

    // Where there is room.
    bool IsTooFullFor(const Kind& kind);
    bool All(Place place, const std::function<bool(const Cell&)>& test);
    bool IsFreeFor(const Thing& thing, Place place);
    bool HoldsOnlyLike(const Thing& thing, Place place);
    bool CoversPartner(const Thing& thing, Place place);
    bool CanMakeRoomFor(const Thing& thing, Place place);
    bool CanBeMoved(const Thing& thing);
    std::vector<Place> FreePlaces(const Kind& kind);
    std::vector<Thing*> ThingsOn(Place place);
    static std::vector<Place> Nearest(const std::vector<Place>& places, Place around, bool byCorner = true);
    static std::vector<Place> PreferInLine(const std::vector<Place>& places, Place around);
    static int StepsBetween(Place a, Place b);
    static float Distance(Place a, Place b);
    static Place CellUnder(Vector2 point);

    void Take(Thing& thing, Place place, Thing* Cell::*layer);
    void Leave(Thing& thing);
    void Remove(Thing& thing);
    const Kind& KindOf(const std::string& name) const;

    const int m_width, m_height;
    const std::vector<Kind>& m_kinds;
    const Options m_options;
    const Chance m_draw;
    std::vector<Cell> m_cells;
};

}  // namespace reckoning
