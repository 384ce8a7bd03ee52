// Three alike that touch each other merge into one thing of the next kind, and five into two. They do so when
// one of them has just arrived there: those that are together from the start wait for that. The rest of this
// page says who else joins in, where things go, and what applies to quick fingers.
#include "Rules.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "board/grid/Board.h"

namespace reckoning {

// ---- The player carries a thing ----

bool Rules::CanBeTaken(const Thing& thing) {
    return thing.state == Thing::Rests && CanBeMoved(thing);
}

/// From then on it belongs to the player, whatever merge it came from.
void Rules::Carry(Thing& thing, Place place) {
    thing.combo = 0;
    thing.origin = nullptr;
    thing.wantedBy = nullptr;
    thing.looksAround = true;
    if (place == thing.goal) return;
    GoTo(thing, place);
    thing.followsPlayer = true;
}

void Rules::GoTo(Thing& thing, Place place) {
    ReleasePartners(thing);
    thing.state = Thing::Glides;
    thing.goal = place;
    if (!HoldsOnlyLike(thing, place) && !CanMakeRoomFor(thing, place)) return;
    FindPartners(thing);
    TakeGoal(thing);
}

/// Reserves free cells at once. It stays on one of its kind if they will merge, whatever else it covers.
void Rules::TakeGoal(Thing& thing) {
    if (IsFreeFor(thing, *thing.goal))
        Take(thing, *thing.goal, &Cell::thing);
    else if (!thing.partners.empty() &&
             (HoldsOnlyLike(thing, *thing.goal) || CoversPartner(thing, *thing.goal)))
        Take(thing, *thing.goal, &Cell::onTop);
}

// ---- Who merges ----

/// All of its kind that touch it, and those that touch these in turn, if there are at least three with it.
bool Rules::FindPartners(Thing& leader) {
    ReleasePartners(leader);
    if (leader.kind->becomes.empty() || leader.isOrnament) return false;
    if (m_options.mergesOnlyByHand && (leader.combo > 0 || !leader.looksAround)) return false;
    if (m_options.mergesOnlyOnTop && leader.combo == 0 && !IsOnTopOfLike(leader)) return false;
    ClaimAround(*leader.goal, leader);
    size_t needed = m_options.eggsNeedFive && leader.kind->isEgg ? 5 : 3;
    if (leader.partners.size() + 1 < needed) ReleasePartners(leader);
    return !leader.partners.empty();
}

bool Rules::IsOnTopOfLike(const Thing& thing) {
    std::vector<Thing*> below = ThingsOn(*thing.goal);
    auto isLike = [&](Thing* other) { return other != &thing && other->kind == thing.kind; };
    return !below.empty() && std::ranges::all_of(below, isLike);
}

/// A thing that was just dropped needn't quite have arrived, unless it leads others itself.
static bool IsAlmostThere(const Thing& thing) {
    return thing.followsPlayer && !thing.isHeld && thing.partners.empty() &&
           (thing.goal->Center() - thing.position).Length() <= 0.15f;
}

/// Things touch along an edge, not across a corner.
void Rules::ClaimAround(Place place, Thing& leader) {
    auto claim = [&](int x, int y) {
        Cell* cell = CellAt(x, y);
        Thing* other = cell ? cell->thing : nullptr;
        if (!other || other == &leader || other->kind != leader.kind || other->isOrnament) return;
        if (IsAlmostThere(*other)) Arrive(*other);
        if (other->state != Thing::Rests || other->isHeld) {
            // The leader looks again when it has arrived, unless both come from the same merge.
            bool isOfSameMerge = leader.origin && leader.origin == other->origin;
            if (!leader.isHeld && other->leader != &leader && !isOfSameMerge) other->wantedBy = &leader;
            return;
        }
        other->state = Thing::IsClaimed;
        other->leader = &leader;
        leader.partners.push_back(other);
        ClaimAround(*other->lies, leader);
    };
    for (int x = place.x; x <= place.Right(); ++x) {
        claim(x, place.y - 1);
        claim(x, place.Top() + 1);
    }
    for (int y = place.y; y <= place.Top(); ++y) {
        claim(place.x - 1, y);
        claim(place.Right() + 1, y);
    }
}

void Rules::ReleasePartners(Thing& leader) {
    for (Thing* partner : leader.partners) {
        partner->state = Thing::Rests;
        partner->leader = nullptr;
    }
    leader.partners.clear();
}

// ---- The player lets go ----

void Rules::LetGo(Thing& thing) {
    thing.isHeld = false;
    if (thing.goal == thing.lies) {
        if (thing.position == thing.goal->Center()) Arrive(thing);
    } else if (CanMakeRoomFor(thing, *thing.goal)) {
        PushOthersAway(thing);
    } else {
        SendBack(thing);
    }
}

/// They go to the nearest free places, and may merge there.
void Rules::PushOthersAway(Thing& thing) {
    Place place = *thing.goal;
    std::vector<Thing*> others = ThingsOn(place);
    std::erase(others, &thing);
    for (Thing* other : others) Leave(*other);
    GoTo(thing, place);
    for (Thing* other : others)
        GoToAnyOf(PreferInLine(Nearest(FreePlaces(*other->kind), place), place), *other);
}

/// It goes next to the thing that it was dropped on, if that is nearer than its old place.
void Rules::SendBack(Thing& thing) {
    Place home = *thing.lies, corner{home.x, home.y};
    std::vector<Place> free = FreePlaces(*thing.kind), homes{home}, allowed;
    // It doesn't go back onto another of its kind.
    if (CellAt(home.x, home.y)->onTop == &thing) homes = PreferInLine(Nearest(free, corner), corner);
    std::vector<Thing*> below = ThingsOn(CellUnder(thing.position));
    if (below.empty()) return GoToAnyOf(homes, thing);
    Place around = *below[0]->lies;
    for (Place beside : PreferInLine(Nearest(free, around, false), around))
        if (StepsBetween(beside, around) <= 2 && Distance(beside, around) < Distance(home, around))
            allowed.push_back(beside);
        else
            allowed.insert(allowed.end(), homes.begin(), homes.end());
    GoToAnyOf(allowed.empty() ? homes : allowed, thing);
}

/// A thing that finds no place goes into a bubble.
void Rules::GoToAnyOf(const std::vector<Place>& allowed, Thing& thing) {
    if (!allowed.empty()) return GoTo(thing, m_draw(thing, allowed));
    ReleasePartners(thing);
    bubbles.push_back(thing.kind->name);
    Remove(thing);
}

// ---- Time passes ----

/// Covers a share of the remaining way. True once it has arrived.
static bool Glide(Thing& thing, Vector2 goal, float share) {
    Vector2 way = goal - thing.position;
    bool isThere = way.Length() * share + 0.01f >= way.Length();
    thing.position = isThere ? goal : thing.position + way * share;
    return isThere;
}

static bool HaveMet(const Thing& leader) {
    auto isThere = [&](Thing* partner) { return partner->position == leader.position; };
    return std::ranges::all_of(leader.partners, isThere);
}

void Rules::PassTime() {
    for (Cell& cell : m_cells)
        if (std::exchange(cell.heals, false)) cell.isDead = false;
    for (size_t i = 0, count = things.size(); i < count; ++i) {
        Thing& thing = things[i];
        switch (thing.state) {
            case Thing::Glides:
                if (Glide(thing, thing.goal->Center(), 0.125f)) Arrive(thing);
                break;
            case Thing::Rests:
                if (!thing.isHeld) LookAround(thing);
                break;
            case Thing::Merges:
                if (thing.leader != &thing)
                    Glide(thing, thing.leader->position, 0.2f);
                else if (HaveMet(thing))
                    FinishMerge(thing);
                break;
            default: break;
        }
    }
}

bool Rules::IsAtRest() const {
    auto rests = [](const Thing& thing) {
        return thing.state == Thing::IsGone || (thing.state == Thing::Rests && !thing.looksAround);
    };
    return std::ranges::none_of(m_cells, &Cell::heals) && std::ranges::all_of(things, rests);
}

/// The thing at its goal may have gone or merged in the meantime.
void Rules::Arrive(Thing& thing) {
    thing.position = thing.goal->Center();
    thing.followsPlayer = false;
    if (thing.lies != thing.goal) TakeGoal(thing);
    thing.state = Thing::Rests;
    if (thing.isHeld || thing.partners.empty()) return;
    if (thing.looksAround) {  // others may have arrived in the meantime
        ClaimAround(*thing.goal, thing);
        for (size_t i = 0; i < thing.partners.size(); ++i) ClaimAround(*thing.partners[i]->lies, thing);
    }
    StartMerge(thing);
}

/// Only once: then it is a thing like any other.
void Rules::LookAround(Thing& thing) {
    if (Thing* other = std::exchange(thing.wantedBy, nullptr)) {
        other->looksAround = true;
        // The result of a merge looks first, and continues with its combo.
        if (thing.combo > 0 && other->state == Thing::Rests && !m_options.mergesOnlyByHand)
            thing.looksAround = true;
    }
    bool merges = thing.looksAround && FindPartners(thing);
    thing.looksAround = false;
    if (merges) return StartMerge(thing);
    thing.combo = 0;
    thing.origin = nullptr;
}

// ---- A merge ----

void Rules::StartMerge(Thing& leader) {
    leader.state = Thing::Merges;
    leader.leader = &leader;
    for (Thing* partner : leader.partners) partner->state = Thing::Merges;
    told["Match5Groups"] += (int(leader.partners.size()) + 1) / 5;
    told["MatchCombo"] += leader.combo;
}

/// Three give one thing and five give two. Fives go first, but not with six, seven or nine, where
/// threes leave fewer over.
Yield YieldOf(int inputs) {
    if (inputs < 5 || inputs == 6 || inputs == 7 || inputs == 9) return {inputs / 3, inputs % 3};
    Yield others = YieldOf(inputs - 5);
    return {others.things + 2, others.leftOver};
}

/// All participants disappear, and the results are placed around the leader's place.
void Rules::FinishMerge(Thing& leader) {
    int inputs = int(leader.partners.size()) + 1;
    told["Match"] += 1;
    told["Match5Plus"] += inputs / 5;
    for (Thing* partner : leader.partners) Remove(*partner);
    Remove(leader);

    std::vector<std::string> outputs = leader.kind->gives;
    if (!leader.kind->givesOnlyThese) outputs.insert(outputs.begin(), leader.kind->becomes);
    Yield yield = YieldOf(inputs);
    bool isFirst = true;
    for (int i = 0; i < yield.things; ++i)
        for (const std::string& name : outputs) {
            if (Thing* output = Create(name, leader)) {
                output->combo = leader.combo + 1;
                // The others wait for the player.
                output->looksAround = isFirst && !m_options.mergesOnlyByHand;
            }
            isFirst = false;
        }
    for (int i = 0; i < yield.leftOver; ++i)
        if (Thing* leftOver = Create(leader.kind->name, leader))
            leftOver->looksAround = !m_options.mergesOnlyByHand;
}

/// If the board is full, it is in a bubble.
Thing* Rules::Create(const std::string& name, const Thing& leader) {
    const Kind& kind = KindOf(name);
    if (IsTooFullFor(kind)) {
        bubbles.push_back(name);
        return nullptr;
    }
    ++told["Create " + name];
    Thing& thing = things.emplace_back(Thing{.kind = &kind, .number = int(things.size())});
    thing.state = Thing::Glides;
    thing.position = leader.position;
    thing.origin = leader.origin ? leader.origin : &leader;
    thing.goal = m_draw(thing, Nearest(FreePlaces(kind), CellUnder(thing.position)));
    Take(thing, *thing.goal, &Cell::thing);
    return &thing;
}

/// Two cells always stay free.
bool Rules::IsTooFullFor(const Kind& kind) {
    size_t freeCells = FreePlaces({.name = "", .width = 1, .height = 1}).size();
    return freeCells < size_t(kind.width * kind.height + 2) || FreePlaces(kind).empty();
}

// ---- What needs no cell ----

/// Those over the same cell touch, and so do those over adjacent ones.
int CountHovering(std::vector<Place> cells) {
    std::vector<Place> group{cells[0]};
    cells.erase(cells.begin());
    for (size_t i = 0; i < group.size(); ++i)
        std::erase_if(cells, [&, from = group[i]](Place other) {
            bool touches = std::abs(other.x - from.x) + std::abs(other.y - from.y) <= 1;
            if (touches) group.push_back(other);
            return touches;
        });
    return int(group.size());
}

// ---- Where there is room ----

bool Rules::IsFreeFor(const Thing& thing, Place place) {
    return All(place,
               [&](const Cell& cell) { return !cell.isDead && (!cell.thing || cell.thing == &thing); });
}

bool Rules::HoldsOnlyLike(const Thing& thing, Place place) {
    return All(place, [&](const Cell& cell) {
        bool isLike = !cell.thing || cell.thing->kind == thing.kind;
        return !cell.isDead && isLike && (!cell.onTop || cell.onTop == &thing);
    });
}

bool Rules::CoversPartner(const Thing& thing, Place place) {
    auto isPartner = [&](Thing* other) { return other->leader == &thing; };
    return All(place, [&](const Cell& cell) { return !cell.onTop || cell.onTop == &thing; }) &&
           std::ranges::any_of(ThingsOn(place), isPartner);
}

bool Rules::CanMakeRoomFor(const Thing& thing, Place place) {
    return All(place, [&](const Cell& cell) {
        return !cell.isDead && (!cell.thing || cell.thing == &thing || CanBeMoved(*cell.thing));
    });
}

/// False for a thing on dead land, although others merge with it there, and for one that is merging.
bool Rules::CanBeMoved(const Thing& thing) {
    bool isFree = thing.state == Thing::Rests || thing.state == Thing::Glides;
    return isFree && thing.kind->isMovable && !thing.isFixed &&
           All(*thing.lies, [](const Cell& cell) { return !cell.isDead; });
}

std::vector<Place> Rules::FreePlaces(const Kind& kind) {
    std::vector<Place> found;
    for (int x = 0; x < m_width; ++x)
        for (int y = 0; y < m_height; ++y) {
            Place place{x, y, kind.width, kind.height};
            if (All(place, [](const Cell& cell) { return !cell.isDead && !cell.thing; }))
                found.push_back(place);
        }
    return found;
}

/// By the steps to their lower left cell, or to their nearest one.
std::vector<Place> Rules::Nearest(const std::vector<Place>& places, Place around, bool byCorner) {
    std::vector<Place> nearest;
    int least = 0;
    for (Place place : places) {
        int steps = StepsBetween(byCorner ? Place{place.x, place.y} : place, around);
        if (steps < least) nearest.clear();
        if (nearest.empty()) least = steps;
        if (steps == least) nearest.push_back(place);
    }
    return nearest;
}

std::vector<Place> Rules::PreferInLine(const std::vector<Place>& places, Place around) {
    std::vector<Place> inLine;
    for (Place place : places)
        if (place.x == around.x || place.Right() == around.Right() || place.y == around.y ||
            place.Top() == around.Top())
            inLine.push_back(place);
    return inLine.empty() ? places : inLine;
}

/// Includes diagonal steps, like a chess king's.
int Rules::StepsBetween(Place a, Place b) {
    return std::max({a.x - b.Right(), b.x - a.Right(), a.y - b.Top(), b.y - a.Top(), 0});
}

/// From centre to centre.
float Rules::Distance(Place a, Place b) {
    float x = float(a.x - b.x) + float(a.width - b.width) / 2;
    float y = float(a.y - b.y) + float(a.height - b.height) / 2;
    return std::max(std::abs(x), std::abs(y));
}

Vector2 Place::Center() const {
    return Board::MapGridToWorld(float(x) + float(width) / 2, float(y) + float(height) / 2);
}

Place Rules::CellUnder(Vector2 point) {
    Vector2 grid = Board::MapWorldToGrid(point);
    return {int(std::floor(grid.x)), int(std::floor(grid.y))};
}

// ---- The board ----

Rules::Rules(int width, int height, const std::vector<Kind>& kinds, Options options, Chance draw)
    : m_width(width),
      m_height(height),
      m_kinds(kinds),
      m_options(options),
      m_draw(std::move(draw)),
      m_cells(size_t(width * height)) {}

Cell* Rules::CellAt(int x, int y) {
    if (x < 0 || y < 0 || x >= m_width || y >= m_height) return nullptr;
    Cell& cell = m_cells[size_t(y * m_width + x)];
    return cell.isLand ? &cell : nullptr;
}

/// False if there is no land.
bool Rules::All(Place place, const std::function<bool(const Cell&)>& test) {
    for (int x = place.x; x <= place.Right(); ++x)
        for (int y = place.y; y <= place.Top(); ++y)
            if (Cell* cell = CellAt(x, y); !cell || !test(*cell)) return false;
    return true;
}

std::vector<Thing*> Rules::ThingsOn(Place place) {
    std::vector<Thing*> found;
    All(place, [&](const Cell& cell) {
        if (cell.thing && std::ranges::count(found, cell.thing) == 0) found.push_back(cell.thing);
        return true;
    });
    return found;
}

Thing& Rules::Add(const std::string& kind, Place place) {
    Thing& thing = things.emplace_back(Thing{.kind = &KindOf(kind), .number = int(things.size())});
    thing.position = place.Center();
    thing.goal = place;
    Take(thing, place, &Cell::thing);
    return thing;
}

void Rules::Take(Thing& thing, Place place, Thing* Cell::*layer) {
    Leave(thing);
    thing.lies = place;
    for (int x = place.x; x <= place.Right(); ++x)
        for (int y = place.y; y <= place.Top(); ++y) CellAt(x, y)->*layer = &thing;
}

/// Dead land heals once the thing on it is gone.
void Rules::Leave(Thing& thing) {
    for (Cell& cell : m_cells) {
        if (cell.thing == &thing) {
            cell.thing = nullptr;
            cell.heals = cell.isDead;
            told["HealDeadLandWithMatch"] += cell.isDead;
        }
        if (cell.onTop == &thing) cell.onTop = nullptr;
    }
    thing.lies.reset();
}

void Rules::Remove(Thing& thing) {
    Leave(thing);
    thing.state = Thing::IsGone;
}

const Kind& Rules::KindOf(const std::string& name) const {
    return *std::ranges::find(m_kinds, name, &Kind::name);
}

}  // namespace reckoning
