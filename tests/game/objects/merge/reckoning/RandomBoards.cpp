#include "RandomBoards.h"

#include <algorithm>
#include <random>
#include <utility>

namespace reckoning {

/// Small and large ones, and everything that a recipe can give.
const std::vector<Kind>& AllKinds() {
    static const std::vector<Kind> kinds{
        {.name = "Seed", .becomes = "Sprout"},
        {.name = "Sprout", .becomes = "Flower"},
        {.name = "Flower", .becomes = "Bouquet"},
        {.name = "Bouquet"},

        {.name = "Stone", .width = 2, .height = 2, .becomes = "Rock"},
        {.name = "Rock", .width = 2, .height = 2, .becomes = "Hill"},
        {.name = "Hill", .width = 2, .height = 2},

        {.name = "Shell", .becomes = "Clam"},
        {.name = "Clam", .width = 2, .height = 2, .becomes = "Pearl"},
        {.name = "Pearl"},

        {.name = "Plank", .width = 2, .becomes = "Pole"},
        {.name = "Pole", .height = 2, .becomes = "Peg"},
        {.name = "Peg", .becomes = "Seed"},

        {.name = "Pod", .becomes = "Husk", .gives = {"Seed", "Seed"}},
        {.name = "Husk", .becomes = "Pod", .gives = {"Sprout"}, .givesOnlyThese = true},

        {.name = "Egg", .becomes = "Nest", .isEgg = true},
        {.name = "Nest", .becomes = "Seed", .isEgg = true},

        {.name = "Stump", .becomes = "Seed", .isMovable = false},
        {.name = "Well", .isMovable = false},
        {.name = "Tower", .width = 2, .height = 2, .isMovable = false},
    };
    return kinds;
}

bool Scene::HasLand(Place place) const {
    if (place.x < 0 || place.y < 0 || place.Right() >= Width() || place.Top() >= Height()) return false;
    for (int x = place.x; x <= place.Right(); ++x)
        for (int y = place.y; y <= place.Top(); ++y)
            if (LandAt(x, y) == ' ') return false;
    return true;
}

// ---- A new one ----

namespace {
/// The standard distributions draw different numbers on other machines.
struct Dice {
    int Between(int least, int most) { return least + int(source() % unsigned(most - least + 1)); }
    bool OneIn(int count) { return Between(1, count) == 1; }
    bool Percent(int chance) { return Between(1, 100) <= chance; }
    template <class List>
    const auto& Any(const List& list) {
        return list[size_t(Between(0, int(list.size()) - 1))];
    }

    std::mt19937 source;
};

std::vector<std::string> RandomLand(Dice& dice) {
    int width = dice.Between(3, 8), height = dice.Between(3, 8);
    int holes = dice.OneIn(4) ? dice.Between(1, 20) : 0;
    int dead = dice.OneIn(3) ? dice.Between(1, 40) : 0;
    std::vector<std::string> land(size_t(height), std::string(size_t(width), '#'));
    for (std::string& row : land)
        for (char& sign : row) {
            if (dice.Percent(dead)) sign = "123"[dice.Between(0, 2)];
            if (dice.Percent(holes)) sign = ' ';
        }
    return land;
}

/// Only a few, so that many things are alike, and their results meet others.
std::vector<Kind> RandomKinds(Dice& dice) {
    Kind first = dice.Any(AllKinds());
    while (first.becomes.empty()) first = dice.Any(AllKinds());
    std::vector<Kind> kinds{first, first};
    if (dice.OneIn(2)) kinds.push_back(*std::ranges::find(AllKinds(), first.becomes, &Kind::name));
    if (dice.OneIn(3)) kinds.push_back(dice.Any(AllKinds()));
    return kinds;
}

Place RandomPlace(Dice& dice, const Scene& scene, int width, int height) {
    return {dice.Between(0, scene.Width() - 1), dice.Between(0, scene.Height() - 1), width, height};
}

bool Overlap(Place a, Place b) {
    return a.x <= b.Right() && b.x <= a.Right() && a.y <= b.Top() && b.y <= a.Top();
}

/// Often next to the last one, where the two may meet.
Place RandomStop(Dice& dice, const Scene& scene, int width, int height) {
    bool isAnywhere = scene.moves.empty() || scene.moves.back().way.empty() || dice.OneIn(2);
    if (isAnywhere) return RandomPlace(dice, scene, width, height);
    Place last = scene.moves.back().way.back();
    return {last.x + dice.Between(-1, 1), last.y + dice.Between(-1, 1), width, height};
}

Scene::Move RandomMove(Dice& dice, const Scene& scene) {
    Scene::Move move{.thing = size_t(dice.Between(0, int(scene.things.size()) - 1))};
    Place from = scene.things[move.thing].place;
    for (int stops = dice.OneIn(3) ? dice.Between(2, 4) : 1; stops > 0; --stops) {
        Place place = RandomStop(dice, scene, from.width, from.height);
        if (scene.HasLand(place)) move.way.push_back(place);
    }
    if (dice.OneIn(2)) move.pause = 60;
    if (dice.OneIn(2)) move.haste = dice.Between(1, 30);
    return move;
}
}  // namespace

Scene RandomScene(unsigned number) {
    Dice dice{std::mt19937(number)};
    Scene scene{.land = RandomLand(dice)};
    scene.options = {
        .mergesOnlyOnTop = dice.OneIn(10), .eggsNeedFive = dice.OneIn(3), .mergesOnlyByHand = dice.OneIn(10)};
    std::vector<Kind> kinds = RandomKinds(dice);
    for (int tries = scene.Width() * scene.Height() * dice.Between(2, 12) / 4; tries > 0; --tries) {
        const Kind& kind = dice.Any(kinds);
        Scene::Start thing{kind.name, RandomPlace(dice, scene, kind.width, kind.height), dice.OneIn(20),
                           dice.OneIn(25)};
        auto isInItsWay = [&](const Scene::Start& other) { return Overlap(other.place, thing.place); };
        if (scene.HasLand(thing.place) && std::ranges::none_of(scene.things, isInItsWay))
            scene.things.push_back(thing);
    }
    if (!scene.things.empty())
        for (int moves = dice.OneIn(3) ? dice.Between(2, 4) : 1; moves > 0; --moves)
            scene.moves.push_back(RandomMove(dice, scene));
    return scene;
}

// ---- A smaller one ----

namespace {
void RemoveThing(Scene& scene, size_t thing) {
    scene.things.erase(scene.things.begin() + long(thing));
    std::erase_if(scene.moves, [&](const Scene::Move& move) { return move.thing == thing; });
    for (Scene::Move& move : scene.moves) move.thing -= move.thing > thing;
}

/// Removes a column or a row, with the things on it.
void RemoveLine(Scene& scene, bool isColumn, int line) {
    if (isColumn)
        for (std::string& row : scene.land) row.erase(size_t(line), 1);
    else
        scene.land.erase(scene.land.end() - 1 - line);

    auto begin = [&](Place& place) -> int& { return isColumn ? place.x : place.y; };
    auto isThere = [&](Place place) {
        return begin(place) <= line && line <= (isColumn ? place.Right() : place.Top());
    };
    auto closeGap = [&](Place& place) { begin(place) -= begin(place) > line; };
    for (size_t i = scene.things.size(); i-- > 0;)
        if (isThere(scene.things[i].place)) RemoveThing(scene, i);
    for (Scene::Start& thing : scene.things) closeGap(thing.place);
    for (Scene::Move& move : scene.moves) {
        std::erase_if(move.way, isThere);
        std::ranges::for_each(move.way, closeGap);
    }
}
}  // namespace

Scene Smallest(Scene scene, const std::function<bool(const Scene&)>& showsFault) {
    bool hasShrunk = true;
    auto attempt = [&](const std::function<void(Scene&)>& change) {
        Scene smaller = scene;
        change(smaller);
        if (smaller == scene || smaller.moves.empty()) return;
        // With fewer things, the game draws other places.
        for (smaller.luck = 1; smaller.luck <= 5; ++smaller.luck)
            if (showsFault(smaller)) {
                scene = smaller;
                hasShrunk = true;
                return;
            }
    };
    while (std::exchange(hasShrunk, false)) {
        for (size_t i = scene.moves.size(); i-- > 0;) {
            for (size_t stop = scene.moves[i].way.size(); stop-- > 0;)
                attempt([&](Scene& smaller) {
                    std::vector<Place>& way = smaller.moves[i].way;
                    way.erase(way.begin() + long(stop));
                });
            attempt([&](Scene& smaller) { smaller.moves[i].pause = smaller.moves[i].haste = 0; });
            attempt([&](Scene& smaller) { smaller.moves.erase(smaller.moves.begin() + long(i)); });
        }
        for (size_t i = scene.things.size(); i-- > 0;) {
            attempt(
                [&](Scene& smaller) { smaller.things[i].isFixed = smaller.things[i].isOrnament = false; });
            attempt([&](Scene& smaller) { RemoveThing(smaller, i); });
        }
        for (int x = scene.Width(); x-- > 0;) attempt([&](Scene& smaller) { RemoveLine(smaller, true, x); });
        for (int y = scene.Height(); y-- > 0;)
            attempt([&](Scene& smaller) { RemoveLine(smaller, false, y); });
        for (size_t row = 0; row < scene.land.size(); ++row)
            attempt([&](Scene& smaller) { std::ranges::fill(smaller.land[row], '#'); });
        attempt([&](Scene& smaller) { smaller.options = {}; });
    }
    return scene;
}

}  // namespace reckoning
