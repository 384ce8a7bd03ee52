#include "engine/script/ComparePicture.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "engine/core/Errors.h"
#include "engine/drawing/Image.h"
#include "engine/files/Files.h"

namespace {
constexpr int k_width = 320;  // of expected pictures, in pixels, at most
// The mean colours of blocks are compared. On another release of Debian, they differ by 2 at most. With
// another seed, clouds and animals change less than 3 % of the blocks; a text without its font changes 7 %.
constexpr int k_blocks = 80;  // next to each other, at most
constexpr int k_sameColor = 24;
constexpr int k_fewPercent = 4;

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

void ComparePicture(const std::string& taken, const std::string& expected) {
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
    if (different * 100 <= k_fewPercent * width * height) return;
    std::string difference = Files::Join(Files::FolderOf(taken), "differs-" + Files::NameOf(taken));
    Files::Write(difference, sheet.EncodeJpeg());
    throw Error("it doesn't look like " + expected + " any more, see " + difference +
                "; if that is right, delete the expected picture and run this again, but retake those of the"
                " README with its own command");
}
