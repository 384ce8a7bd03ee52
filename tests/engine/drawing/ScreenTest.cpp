#include "engine/drawing/Screen.h"

#include <gtest/gtest.h>

TEST(Screen, NewWindowsFitIntoTheRoomWithTheirBorders) {
    constexpr float k_title = 40, k_sides = 10;
    Rect rooms[] = {{0, 30, 1024, 570},  {0, 0, 1280, 994},     {0, 0, 1366, 708},
                    {60, 0, 1860, 1080}, {1920, 0, 1080, 1920}, {0, 0, 3840, 2160}};
    for (Rect room : rooms) {
        Rect place = Screen::PlaceIn(room, 1280, 720);
        SCOPED_TRACE(room.width);
        EXPECT_GE(place.x, room.x);
        EXPECT_GE(place.y, room.y);
        EXPECT_LE(place.x + k_sides + place.width, room.x + room.width);
        EXPECT_LE(place.y + k_title + place.height, room.y + room.height);
        EXPECT_NEAR(place.width / place.height, 1280 / 720.f, 0.01f);
    }
    EXPECT_EQ(Screen::PlaceIn({0, 0, 1920, 1080}, 1280, 720).width, 1280);
    EXPECT_GT(Screen::PlaceIn({0, 0, 3840, 2160}, 1280, 720).width, 1700);
}
