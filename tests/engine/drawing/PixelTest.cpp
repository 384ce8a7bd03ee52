// What the graphics card draws, on a small canvas that nobody sees.
#include <gtest/gtest.h>

#include <thread>

#include "Pictures.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/drawing/ClipArea.h"
#include "engine/drawing/DrawnFrame.h"
#include "engine/drawing/FadeLayer.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/TextMesh.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"

namespace {
/// One world unit is 20 pixels; the canvas shows (-4, -2) to (4, 2).
struct Pixels : testing::Test {
    void SetUp() override {
        setenv("SDL_VIDEODRIVER", "dummy", 1);  // the player's choice is for windows only
        ASSERT_TRUE(Screen::Open(160, 80, true));
        EXPECT_FALSE(Screen::HasWindow());
        AddCamera(2);
    }
    /// The colour at a point of the world, as "rgb" in tenths: "900" is red.
    std::string At(Vector2 world) {
        const uint8_t* pixel = picture.Row(int(40 - world.y * 20)) + int(80 + world.x * 20) * 4;
        std::string text;
        for (int part = 0; part < 3; ++part) text += char('0' + pixel[part] * 9 / 255);
        return text;
    }
    void Draw() {
        RunFrame();
        picture = DrawnFrame::Read();
    }
    Image picture;
};
const Color k_red{1, 0, 0}, k_green{0, 1, 0}, k_blue{0, 0, 1};
}  // namespace

TEST_F(Pixels, TexturesCanBeCreatedByWorkers) {
    Shared<Texture> red;
    std::thread([&] { red = Make<Texture>(Plain(8, 8, k_red)); }).join();
    AtlasBinder::Bind("sent", red, 8, {{"all", {0, 0, 8, 8}, {8, 8}}});
    Show(FindSprite("sent/all"), {0, 0});
    Draw();
    EXPECT_EQ(At({0, 0}), "900");
}

TEST_F(Pixels, ColoursChangeWithoutNewBatches) {
    // Red turns into a green that is just as dark.
    struct Change {
        float hue, saturation, value;
        const char* seen;
    } changes[] = {{0, 1, 1, "900"},    {120, 1, 1, "040"}, {0, 0, 1, "222"},
                   {0, 1, 0.5f, "400"}, {0, 1, 10, "999"},  {0, 1, -1, "000"}};
    Places::SetPackage(Places::Data());
    Files::Write(Files::Join(Places::Data(), "Colors.material"), R"({"_Hue": 0})");
    Ptr<Sprite> red = BindPlain("red", k_red);
    float x = -3.5f;
    for (const Change& change : changes) {
        Ref<SpriteRenderer> sprite = Show(red, {x++, 0});
        sprite->SetSharedMaterial(Material::Find("Colors"));
        sprite->OwnMaterial()->SetFloat("_Hue", change.hue);
        sprite->OwnMaterial()->SetFloat("_Saturation", change.saturation);
        sprite->OwnMaterial()->SetFloat("_Value", change.value);
    }
    Show(red, {x, 0})->SetColor({1, 1, 1, 0.5f});
    Draw();
    x = -3.5f;
    for (const Change& change : changes) EXPECT_EQ(At({x++, 0}), change.seen);
    EXPECT_EQ(At({x, 0}), "400");
    EXPECT_EQ(At({0, 1}), "000");
    EXPECT_EQ(DrawnFrame::BatchCount(), 1);
}

TEST_F(Pixels, ClippingAlsoCutsRotatedShapes) {
    struct Window : Component, IClipArea {
        std::optional<Rect> ClipArea() const override { return Rect{-1, -1, 2, 1.5f}; }
    };
    Ref<Node> window = Node::Create("window");
    window->AddComponent<Window>();
    Ref<SpriteRenderer> sprite = Show(BindPlain("red", k_red), {}, window);
    sprite->GetNode()->SetLocalScale({3, 3, 1});
    sprite->GetNode()->SetLocalAngles({0, 0, 45});
    Draw();
    EXPECT_EQ(At({0, 1.5f}), "900");
    EXPECT_EQ(At({1.5f, 0}), "900");
    sprite->SetMask(MaskInteraction::Inside);
    Draw();
    EXPECT_EQ(At({0, 0.4f}) + At({0.9f, -0.9f}) + At({-0.9f, 0.4f}), "900900900");
    EXPECT_EQ(At({0, 0.6f}) + At({1.1f, 0}) + At({0, -1.1f}) + At({-1.1f, 0}), "000000000000");
}

TEST_F(Pixels, EachSpriteIsDrawnFromItsOwnAtlas) {
    Ptr<Sprite> green = BindPlain("green", k_green), blue = BindPlain("blue", k_blue);
    auto place = [](int i) { return Vector2{float(i) - 3.5f, 0}; };
    // Sometimes the next one is of the same atlas, sometimes of another.
    for (int i = 0; i < 8; ++i) Show(i % 3 ? green : blue, place(i));
    Draw();
    for (int i = 0; i < 8; ++i) EXPECT_EQ(At(place(i)), i % 3 ? "090" : "009") << i;
}

TEST_F(Pixels, TextHasColoursAndAShadowAndStaysInItsBounds) {
    Ref<TextMesh> mesh = Node::Create("text")->AddComponent<TextMesh>();
    TextStyle style = mesh->Style();
    style.size = 1.5f;
    style.color = k_green;
    style.effect = TextEffect::Shadow;
    style.effectColor = k_red;
    style.effectDistance = {0.2f, 0.2f};
    mesh->SetStyle(style);
    mesh->SetText("中ll");
    Draw();
    Bounds box = mesh->WorldBounds();
    int green = 0, red = 0, outside = 0;
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x) {
            const uint8_t* pixel = picture.Row(y) + x * 4;
            green += pixel[1] > 200;
            red += pixel[0] > 200;
            Vector2 world{(float(x) + 0.5f - 80) / 20, (40 - float(y) - 0.5f) / 20};
            bool inside = world.x > box.min.x - 0.1f && world.x < box.max.x + 0.1f && world.y > box.min.y &&
                          world.y < box.max.y;
            outside += pixel[1] > 100 && !inside;
        }
    EXPECT_GT(green, 300);
    EXPECT_GT(red, 100);
    EXPECT_LT(red, green);
    EXPECT_EQ(outside, 0);
    EXPECT_EQ(DrawnFrame::BatchCount(), 1);

    style.gradient = k_blue;
    mesh->SetStyle(style);
    mesh->SetAlpha(0);
    Draw();
    int lit = 0;
    for (int i = 0; i < picture.Width() * picture.Height() * 4; ++i) lit += i % 4 < 3 && picture.Row(0)[i];
    EXPECT_EQ(lit, 0) << "it fades completely";
}

TEST_F(Pixels, TheFadeLayerCoversTheGameButNotTheInterface) {
    Ptr<Sprite> red = BindPlain("red", k_red);
    Ref<SpriteRenderer> front = Show(red, {-1, 0, -20});
    front->SetSortingLayer("Screen UI");
    front->SetQueue(20000);  // as it is for the last of thousands of widgets
    Show(red, {1, 0})->GetNode()->SetLayer(5);
    Camera::All()[0]->SetMask(1);
    AddCamera(2)->SetMask(1 << 5);
    Ref<FadeLayer> fade = Node::Create("fade")->AddComponent<FadeLayer>();
    fade->GetNode()->SetPosition({0, 0, -9});
    Draw();
    EXPECT_EQ(At({-1, 0}), "900");
    fade->SetOpacity(0.5f);
    Draw();
    EXPECT_EQ(At({-1, 0}), "400");
    fade->SetOpacity(1);
    Draw();
    EXPECT_EQ(At({-1, 0}) + At({1, 0}), "000900");
}

TEST_F(Pixels, ScreenshotsShowTheLastFrameDrawn) {
    Show(BindPlain("red", k_red), {-3.5f, 1.5f});
    Screen::Resize(320, 160);
    std::string path = Files::Join(Places::Data(), "window.png");
    EXPECT_FALSE(Screen::Save(path));
    RunFrame();
    ASSERT_TRUE(Screen::Save(path));
    std::optional<Image> saved = Image::Decode(Files::Read(path));
    ASSERT_TRUE(saved);
    EXPECT_EQ(saved->Width(), 320);
    EXPECT_EQ(saved->Row(20)[20 * 4], 255);
    EXPECT_EQ(saved->Row(140)[20 * 4], 0);
}

TEST(Image, ReadsWhatItWritesAndRefusesDamagedFiles) {
    Image image = Plain(5, 3, {1, 0, 0, 0.5f});
    std::string png = image.EncodePng(), jpeg = image.EncodeJpeg();
    EXPECT_EQ(Image::Decode(png)->Row(2)[4 * 4 + 3], 127);
    EXPECT_EQ(Image::Decode(jpeg)->Width(), 5);
    EXPECT_TRUE(Image::Decode(png, 5) && Image::Decode(jpeg, 5));
    EXPECT_FALSE(Image::Decode(png, 4) || Image::Decode(jpeg, 4));
    EXPECT_FALSE(Image::Decode(""));
    constexpr size_t k_header = 33;
    EXPECT_FALSE(Image::Decode(png.substr(0, k_header) + std::string("\0\0\0\x09tRNS", 8)));
    testing::internal::CaptureStderr();  // the decoders print their own messages
    for (const std::string& file : {png, jpeg})
        for (size_t i = 0; i < file.size(); ++i) {
            EXPECT_FALSE(Image::Decode(file.substr(0, i / 2)));
            std::string damaged = file;
            damaged[i] = char(damaged[i] ^ 0x55);
            (void)Image::Decode(damaged);
        }
    testing::internal::GetCapturedStderr();
}

TEST(Image, SmallerCopiesShowTheWholePicture) {
    // Each column is brighter than the one before; the odd width must not lose the last one.
    Image image(9, 4);
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 9; ++x)
            for (int part = 0; part < 4; ++part)
                image.Row(y)[x * 4 + part] = part == 3 ? 255 : uint8_t(x * 20);
    image.Prepare();
    ASSERT_EQ(image.Copies().size(), 2u);
    const Image &half = image.Copies()[0], &quarter = image.Copies()[1];
    EXPECT_EQ(half.Width(), 4);
    EXPECT_EQ(quarter.Height(), 1);
    EXPECT_EQ(half.Row(1)[0], 10);
    EXPECT_EQ(half.Row(1)[3 * 4], 130);
    EXPECT_EQ(quarter.Row(0)[3], 255);
}
