#include <gtest/gtest.h>

#include "board/quadtree/QuadTree2D.h"

namespace {
constexpr int k_side = 40;
/// A point on each cell, as the board keeps them.
QuadTree2D Field() {
    QuadTree2D tree({20, 20, 20, 20}, 20);
    for (int x = 0; x < k_side; ++x)
        for (int y = 0; y < k_side; ++y) EXPECT_TRUE(tree.Insert({float(x), float(y), Point::UidOf(x, y)}));
    return tree;
}
}  // namespace

TEST(QuadTree, FindsWhatIsNear) {
    QuadTree2D tree = Field();
    EXPECT_EQ(tree.Count(), k_side * k_side);
    EXPECT_FALSE(tree.Insert({40, 3, {}})) << "the right edge is the neighbour's";
    QuadTree2DVisit visit(tree);
    visit.SetSearchParmas(1, 1);
    std::vector<Point> found;
    EXPECT_EQ(visit.TryFindPoint({10, 10, {}}, 5, found), 1);
    EXPECT_EQ(found.size(), 5u);  // the middle and its four neighbours
    found.clear();
    visit.SetPointFilter([](const Point& point) { return point.UidX() == 30; });
    visit.TryFindPoint({10, 10, {}}, 1, found);
    ASSERT_FALSE(found.empty());
    EXPECT_EQ(found[0].UidY(), 10);
}

TEST(QuadTree, EndsWhenAllWasSeen) {
    QuadTree2D tree = Field();
    std::vector<Point> found;
    QuadTree2DVisit visit(tree);
    visit.TryFindPoint({0, 0, {}}, 100000, found);
    EXPECT_EQ(found.size(), size_t(k_side * k_side)) << "each once";
    EXPECT_TRUE(tree.Remove({0, 0, Point::UidOf(39, 39)})) << "by its identifier";
    EXPECT_FALSE(tree.Remove({0, 0, Point::UidOf(39, 39)}));
    QuadTree2D none({0, 0, 5, 5}, 4), crowded({0, 0, 5, 5}, 4);
    EXPECT_EQ(QuadTree2DVisit(none).TryFindPoint({0, 0, {}}, 1, found), 0);
    for (int i = 0; i < 50; ++i) EXPECT_TRUE(crowded.Insert({1, 1, i}));
    EXPECT_EQ(crowded.Count(), 50);
}
