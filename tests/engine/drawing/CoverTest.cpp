// What nobody sees isn't painted, and nobody sees a difference.
#include <epoxy/gl.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "Pictures.h"
#include "engine/bundles/SpriteAtlas.h"
#include "engine/core/Frame.h"
#include "engine/drawing/BatchPainter.h"
#include "engine/drawing/BatchShader.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/ClipArea.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Stage.h"
#include "engine/files/Places.h"
#include "engine/templates/Template.h"
#include "engine/ui/UiSprite.h"
#include "tests/RunUntil.h"

namespace {
constexpr int k_side = 800;  // pixels of the canvas

struct Covers : testing::Test {
    void SetUp() override { ASSERT_TRUE(Screen::Open(k_side, k_side, true)); }

    Batches Frame() {
        painter.Begin({k_side, k_side});
        painter.Show(Camera::All()[0]->View());
        Stage::Get().Draw(painter, *Camera::All()[0]);
        return painter.Frame();
    }
    static Image Paint(const Batches& frame) {
        Canvas::Begin(frame.canvas);
        BatchShader().Draw(frame);
        return Canvas::Read();
    }
    /// Even on cards that round depths down.
    bool LooksTheSameWithoutCovers() {
        Batches frame = Frame();
        glDepthRangef(0, 1 - 0.5f / 65535);  // half a step, as Mesa rounds to the nearest one
        Image with = Paint(frame);
        glDepthRangef(0, 1);
        frame.coverCorners.clear();
        Image without = Paint(frame);
        return std::equal(with.Row(0), with.Row(k_side), without.Row(0));
    }
    /// What is wrongly hidden is black instead.
    void ShowWhiteBackground() {
        Ref<SpriteRenderer> background = Show(BindPlain("white", {1, 1, 1}), {0, 0, 5});
        background->GetNode()->SetLocalScale({1000, 1000, 1});
        background->SetSortingLayer("Ground");
    }
    BatchPainter painter;  // keeps the textures
};

/// Shows the middle 2 by 2 units around the origin.
struct Window : Component, IClipArea {
    std::optional<Rect> ClipArea() const override { return Rect{-1, -1, 2, 2}; }
};
}  // namespace

TEST_F(Covers, HideOnlyWhatIsBelowASolidPart) {
    AddCamera(4);  // 100 pixels per unit
    // Its left half is solid.
    std::vector<Vector2> half{{0, 0}, {0.5f, 0}, {0.5f, 1}, {0, 1}};
    AtlasBinder::Bind("front", Make<Texture>(Plain(8, 8, {1, 0, 0})), 2,
                      {{.name = "all", .pixels = {0, 0, 8, 8}, .size = {8, 8}, .solid = {half, half}}});
    Ptr<Sprite> back = BindPlain("back", {0, 1, 0});
    Show(back, {0, 0, 2})->GetNode()->SetLocalScale({8, 8, 1});
    Ref<SpriteRenderer> front = Show(FindSprite("front/all"), {0, 0, 1}, Node::Create("list"));
    Show(back, {-1, 1, 0});  // in front of it
    front->GetNode()->Parent()->AddComponent<Window>();
    /// Which of three points get the colour of what is behind or in front of the sprite, if that itself isn't
    /// painted.
    auto painted = [&] {
        Batches frame = Frame();
        size_t first = frame.batches[0].end, last = frame.batches[1].end;
        for (size_t i = first; i < last; ++i) frame.corners[i].pixel = {};
        Image picture = Paint(frame);
        std::string seen;
        for (Vector2 at : {Vector2{-1, -1}, {1, -1}, {-1, 1}})
            seen += picture.Row(int(400 - at.y * 100))[int(400 + at.x * 100) * 4 + 1] ? "+" : "-";
        return seen;
    };
    EXPECT_EQ(painted(), "-++");
    front->SetColor({1, 1, 1, 0.9f});
    EXPECT_EQ(painted(), "+++") << "it shines through";
    front->SetColor({});
    front->SetMask(MaskInteraction::Inside);
    EXPECT_EQ(painted(), "+++") << "a part of it is cut off";
    front->SetMask(MaskInteraction::None);
    front->GetNode()->SetLocalScale({0.05f, 0.05f, 1});
    EXPECT_EQ(Frame().coverCorners.size(), 0u) << "it isn't worth it";
}

TEST_F(Covers, ChangeNoPixelOfAnyPicture) {
    Places::SetPackage("build/package");
    Ref<Camera> camera = AddCamera(1);
    ShowWhiteBackground();
    int covers = 0;
    for (const char* level : {"low", "mid", "high"}) {
        std::string folder = std::string("build/package/streaming/bindAB/pack_") + level;
        for (const auto& file : std::filesystem::directory_iterator(folder)) {
            if (file.path().extension() != ".json") continue;
            std::string atlas = file.path().stem();
            auto pictures = Make<SpriteAtlas>(folder, atlas);
            ASSERT_TRUE(Await(pictures->BindTo(atlas)));
            Ref<Node> sheet = FindTemplate(atlas + "_sprites")->Create();
            for (float size : {2.6f, 7.f, 15.f}) {
                camera->SetSize(size);
                sheet->SetLocalAngles({0, 0, size});
                covers += int(Frame().coverCorners.size());
                EXPECT_TRUE(LooksTheSameWithoutCovers()) << atlas << " " << level << " " << size;
            }
            Destroy(sheet);
            RunFrame();
            pictures->Unbind();
        }
    }
    EXPECT_GT(covers, 1000);
}

TEST_F(Covers, FollowTheSlicesOfWidgets) {
    Places::SetPackage("build/package");
    std::string folder = "build/package/streaming/bindAB/pack_mid";
    ASSERT_TRUE(Await(Make<SpriteAtlas>(folder, "interface")->BindTo("interface")));
    AddCamera(k_side / 2);  // one pixel per unit
    ShowWhiteBackground();
    for (const char* name : {"panel", "speech_panel", "header_ribbon", "toast"})
        for (Vector2 size : {Vector2{700, 600}, {500, 150}, {150, 500}, {90, 90}}) {
            Ref<UiSprite> widget = Node::Create("widget")->AddComponent<UiSprite>();
            *static_cast<UiSpriteType*>(widget->GetType().fields().Find("type")->In(widget.Get())) =
                UiSpriteType::Sliced;
            widget->SetSprite(FindSprite(std::string("interface/") + name));
            widget->SetSize(size);
            EXPECT_TRUE(LooksTheSameWithoutCovers()) << name << " " << size.x << " x " << size.y;
            if (size.x == 700) EXPECT_GT(Frame().coverCorners.size(), 0u) << name;
            DestroyNow(widget->GetNode());
        }
}
