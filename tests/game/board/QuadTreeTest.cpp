#include <gtest/gtest.h>

#include "board/quadtree/QuadTree2D.h"
#include "engine/drawing/Image.h"

namespace {
constexpr int k_side = 40;
/// A point on each cell, like the board has them.
QuadTree2D Field() {
    QuadTree2D tree({20, 20, 20, 20}, 20);
    for (int x = 0; x < k_side; ++x)
        for (int y = 0; y < k_side; ++y) EXPECT_TRUE(tree.Insert({float(x), float(y), Point::UidOf(x, y)}));
    return tree;
}
}  // namespace

TEST(QuadTree, FindsNearbyPoints) {
    QuadTree2D tree = Field();
    EXPECT_EQ(tree.Count(), k_side * k_side);
    EXPECT_FALSE(tree.Insert({40, 3, {}})) << "the right edge belongs to the neighbour";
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

TEST(QuadTree, SearchesEndOnceAllPointsWereSeen) {
    QuadTree2D tree = Field();
    std::vector<Point> found;
    QuadTree2DVisit visit(tree);
    visit.TryFindPoint({0, 0, {}}, 100000, found);
    EXPECT_EQ(found.size(), size_t(k_side * k_side)) << "each point once";
    found.clear();
    visit.TryFindPoint({1e19f, 0, {}}, 1, found);
    EXPECT_FALSE(found.empty()) << "even around a place from a damaged save";
    EXPECT_TRUE(tree.Remove({0, 0, Point::UidOf(39, 39)})) << "by its identifier";
    EXPECT_FALSE(tree.Remove({0, 0, Point::UidOf(39, 39)}));
    QuadTree2D none({0, 0, 5, 5}, 4), crowded({0, 0, 5, 5}, 4);
    EXPECT_EQ(QuadTree2DVisit(none).TryFindPoint({0, 0, {}}, 1, found), 0);
    for (int i = 0; i < 50; ++i) EXPECT_TRUE(crowded.Insert({1, 1, i}));
    EXPECT_EQ(crowded.Count(), 50);
}

TEST(QuadTree, MergesBranchesThatAreNoLongerCrowded) {
    QuadTree2D tree({4, 4, 4, 4}, 2);
    for (int i = 0; i < 3; ++i) tree.Insert({float(2 * i + 1), 1, i});
    EXPECT_EQ(tree.ToString(), "深度:0, 区域:中心点:(4, 4) w: 4 h: 4, 容量:2, 点数:0");
    EXPECT_FALSE(tree.TryUnDivide()) << "too many for one";
    tree.Remove({1, 1, 0});
    EXPECT_TRUE(tree.TryUnDivide());
    EXPECT_FALSE(tree.TryUnDivide());
    EXPECT_EQ(tree.Count(), 2);
    Image picture = tree.Show();
    EXPECT_EQ(picture.Row(picture.Height() - 1 - 3)[(3 + 2) * 4 + 2], 255) << "the point at 3, 1";
}

TEST(QuadTree, TouchingBoxesDontIntersect) {
    Rectangle box{0, 0, 2, 1};
    EXPECT_TRUE((box == Rectangle{0.00005f, 0, 2, 1}));
    EXPECT_FALSE((box == Rectangle{0, 0, 2, 1.001f}));
    EXPECT_TRUE(box.Intersects({3, 1, 1.5f, 1}));
    EXPECT_FALSE(box.Intersects({3, 0, 1, 1}));
    EXPECT_FALSE(box.Intersects({0, 3, 5, 1}));
    EXPECT_TRUE((Circle{0, 0, 2.3f}.Contains(box)));
    EXPECT_FALSE((Circle{0.2f, 0, 2.3f}.Contains(box)));
}
