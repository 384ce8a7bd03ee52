#pragma once
#include "Rules.h"

namespace reckoning {

/// A board, and what the player does there.
struct Scene {
    struct Start {
        std::string kind;
        Place place;
        bool isFixed = false, isOrnament = false;

        bool operator==(const Start&) const = default;
    };
    struct Move {
        size_t thing = 0;             // one of the things that are there at the start
        std::vector<Place> way = {};  // it is dropped at the last one
        int pause = 0;                // at each place, in sixtieths of a second
        int haste = 0;                // frames until the next move; 0 waits until everything is at rest

        bool operator==(const Move&) const = default;
    };

    int Width() const { return land.empty() ? 0 : int(land[0].size()); }
    int Height() const { return int(land.size()); }
    /// The cell's character on the map.
    char LandAt(int x, int y) const { return land[size_t(Height() - 1 - y)][size_t(x)]; }
    bool HasLand(Place place) const;
    bool operator==(const Scene&) const = default;

    std::vector<std::string> land;  // "#" ground, "1" to "3" dead, " " none; the farthest row first
    std::vector<Start> things;
    std::vector<Move> moves;
    Options options;
    unsigned luck = 1;  // the seed of the game's random numbers
};

const std::vector<Kind>& AllKinds();
/// The same number gives the same scene on every machine.
Scene RandomScene(unsigned number);
/// The rest of a scene with a fault, without everything that the fault doesn't need.
Scene Smallest(Scene scene, const std::function<bool(const Scene&)>& showsFault);

}  // namespace reckoning
