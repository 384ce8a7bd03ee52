#include <gtest/gtest.h>

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/drawing/Image.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/script/ComparePicture.h"

namespace {
const std::string& Taken() {
    static const std::string path = Files::Join(Places::Data(), "camp.jpg");
    return path;
}

/// Takes a grey picture with a white square, and returns whether it looks like the expected one.
bool LooksRight(uint8_t grey, int square, double allowedPercent = k_stillPercent) {
    Image picture(1280, 720);
    for (int y = 0; y < picture.Height(); ++y) {
        std::fill_n(picture.Row(y), picture.Width() * 4, grey);
        if (y < square) std::fill_n(picture.Row(y), square * 4, 255);
    }
    Files::Write(Taken(), picture.EncodeJpeg());
    try {
        ComparePicture(Taken(), Files::Join(Places::Data(), "expected/camp.jpg"), allowedPercent);
        return true;
    } catch (const Error&) {
        return false;
    }
}
}  // namespace

TEST(ComparePicture, FindsWhatIsMissingButNotWhatHardlyDiffers) {
    std::string difference = Files::Join(Places::Data(), "differs-camp.jpg");
    constexpr int k_button = 96;
    EXPECT_FALSE(LooksRight(100, k_button));  // nothing is expected yet
    EXPECT_TRUE(LooksRight(100, k_button));
    EXPECT_TRUE(LooksRight(90, k_button + 2));
    EXPECT_FALSE(Files::Exists(difference));
    EXPECT_FALSE(LooksRight(100, 0));
    EXPECT_TRUE(Files::Exists(difference));
    EXPECT_TRUE(LooksRight(100, 0, 4));
    EXPECT_FALSE(LooksRight(130, k_button));
}
