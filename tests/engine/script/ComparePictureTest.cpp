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
bool LooksRight(uint8_t grey, int square) {
    Image picture(1280, 720);
    for (int y = 0; y < picture.Height(); ++y) {
        std::fill_n(picture.Row(y), picture.Width() * 4, grey);
        if (y < square) std::fill_n(picture.Row(y), square * 4, 255);
    }
    Files::Write(Taken(), picture.EncodeJpeg());
    try {
        ComparePicture(Taken(), Files::Join(Places::Data(), "expected/camp.jpg"));
        return true;
    } catch (const Error&) {
        return false;
    }
}
}  // namespace

TEST(ComparePicture, FindsWhatIsMissingButNotWhatHardlyDiffers) {
    std::string difference = Files::Join(Places::Data(), "differs-camp.jpg");
    EXPECT_FALSE(LooksRight(100, 240));  // nothing is expected yet
    EXPECT_TRUE(LooksRight(100, 240));
    EXPECT_TRUE(LooksRight(90, 250));
    EXPECT_FALSE(Files::Exists(difference));
    EXPECT_FALSE(LooksRight(100, 0));
    EXPECT_TRUE(Files::Exists(difference));
    EXPECT_FALSE(LooksRight(130, 240));
}
