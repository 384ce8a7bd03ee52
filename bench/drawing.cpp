// The cost of a frame with 3,000 sprites of one atlas, and its number of draw calls. Without a display, the
// processor does the drawing, too.
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/drawing/AtlasBinder.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/DrawnFrame.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/Stage.h"
#include "engine/drawing/Texture.h"

namespace {
constexpr int k_sprites = 3000;

/// Rows of small discs, each in the colours of its atlas.
void MakeScene() {
    constexpr int side = 512, cells = 8, size = side / cells;
    Image picture(side, side);
    std::vector<AtlasBinder::Entry> entries;
    for (int cell = 0; cell < cells * cells; ++cell) {
        int left = cell % cells * size, top = cell / cells * size;
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                uint8_t* pixel = picture.Row(top + y) + (left + x) * 4;
                int dx = x - size / 2, dy = y - size / 2;
                if (dx * dx + dy * dy < size * size / 5) pixel[cell % 3] = pixel[3] = 255;
            }
        entries.push_back({std::to_string(cell),
                           {float(left), float(top), float(size), float(size)},
                           {float(size), float(size)}});
    }
    AtlasBinder::Bind("discs", Make<Texture>(std::move(picture)), 200, entries);
    Node::Create("camera")->AddComponent<Camera>();
    for (int i = 0; i < k_sprites; ++i) {
        Ref<Node> node = Node::Create("disc");
        float column = float(i % 75), row = float(i / 75);
        node->SetLocalPosition({(column - 37) * 0.23f, (row - 20) * 0.24f, row});
        auto sprite = node->AddComponent<SpriteRenderer>();
        sprite->SetSprite(FindSprite("discs/" + std::to_string(i % (cells * cells))));
        if (i % 5 == 0) sprite->SetColor({1, 1, 1, 0.5f});
    }
}

/// Everything that the processor does for a frame in the game.
void FrameOfSprites(benchmark::State& state) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    if (!Screen::Open(1280, 720, true)) return state.SkipWithError("nothing can be drawn here");
    MakeScene();
    for (auto _ : state) RunFrame();
    state.counters["draw calls"] = DrawnFrame::BatchCount();
}
BENCHMARK(FrameOfSprites)->Unit(benchmark::kMillisecond);

/// The same, with its 1280 by 720 pixels painted and read back.
void PictureOfSprites(benchmark::State& state) {
    ResetEngine();
    frameclock::SetFixedStep(1 / 60.0);
    if (!Screen::Open(1280, 720, true)) return state.SkipWithError("nothing can be drawn here");
    MakeScene();
    for (auto _ : state) {
        RunFrame();
        benchmark::DoNotOptimize(DrawnFrame::Read());
    }
}
BENCHMARK(PictureOfSprites)->Unit(benchmark::kMillisecond)->UseRealTime();

/// The engine's part: which sprites are visible, and in which order.
void OrderOfSprites(benchmark::State& state) {
    struct Idle : Painter {
        void Picture(const Texture&, Rect, Rect, const Matrix&, const Tint&) override {}
        void Corners(const Texture&, const Corner (&)[4], const Tint&) override {}
        void Text(const TextLayout&, const Matrix&, const Tint&) override {}
        void Clip(const std::optional<Rect>&) override {}
        const Texture& White() override { std::abort(); }
    } painter;
    ResetEngine();
    MakeScene();
    for (auto _ : state) Stage::Get().Draw(painter, *Camera::All()[0]);
}
BENCHMARK(OrderOfSprites)->Unit(benchmark::kMillisecond);
}  // namespace
