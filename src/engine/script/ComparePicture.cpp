#include "engine/script/ComparePicture.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "engine/core/Errors.h"
#include "engine/drawing/Image.h"
#include "engine/files/Files.h"
#include "engine/text/Numbers.h"

namespace {
constexpr int k_width = 320;  // of expected pictures, in pixels, at most
// The mean colours of blocks are compared. They differ by up to 24 because the expected pictures are small
// JPEGs; another release of Debian adds 2 at most.
constexpr int k_blocks = 80;  // next to each other, at most
constexpr int k_sameColor = 24;

Image Shrunk(Image picture, int width) {
    while (picture.Width() > width) picture = picture.Halved();
    return picture;
}

Image Read(const std::string& path) {
    std::optional<Image> picture = Image::Decode(Files::Read(path));
    if (!picture) throw Error(path + " isn't a picture");
    return Shrunk(std::move(*picture), k_width);
}

bool IsSame(const uint8_t* one, const uint8_t* other) {
    return std::equal(one, one + 3, other, [](int a, int b) { return std::abs(a - b) <= k_sameColor; });
}
}  // namespace

void ComparePicture(const std::string& taken, const std::string& expected, double allowedPercent) {
    Image now = Read(taken);
    if (!Files::Exists(expected)) {
        Files::MakeFolder(Files::FolderOf(expected));
        Files::Write(expected, now.EncodeJpeg());
        throw Error("there was no " + expected + ", so this run made a small one");
    }
    Image before = Read(expected);
    int width = now.Width(), height = now.Height();
    if (before.Width() != width || before.Height() != height)
        throw Error(expected + " is from a window of another shape");
    Image blocks = Shrunk(now.Halved(), k_blocks), blocksBefore = Shrunk(before.Halved(), k_blocks);
    Image sheet(width, height * 3);  // before, now, and only what differs
    int different = 0;
    for (int y = 0; y < height; ++y) {
        std::copy_n(before.Row(y), width * 4, sheet.Row(y));
        std::copy_n(now.Row(y), width * 4, sheet.Row(height + y));
        int row = y * blocks.Height() / height;
        for (int x = 0; x < width; ++x) {
            int column = x * blocks.Width() / width * 4;
            if (IsSame(blocks.Row(row) + column, blocksBefore.Row(row) + column)) continue;
            std::copy_n(now.Row(y) + x * 4, 4, sheet.Row(height * 2 + y) + x * 4);
            ++different;
        }
    }
    double percent = different * 100.0 / (width * height);
    if (percent <= allowedPercent) return;
    std::string difference = Files::Join(Files::FolderOf(taken), "differs-" + Files::NameOf(taken));
    Files::Write(difference, sheet.EncodeJpeg());
    throw Error(FixedText(percent, 1) + " % of it doesn't look like " + expected + " any more, see " +
                difference +
                "; if that is right, delete the expected picture and run this again, but retake those of the"
                " README with its own command");
}
