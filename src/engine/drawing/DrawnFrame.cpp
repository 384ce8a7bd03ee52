#include "engine/drawing/DrawnFrame.h"

#include <memory>

#include "engine/core/Static.h"
#include "engine/drawing/BatchPainter.h"
#include "engine/drawing/BatchShader.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/GlyphAtlas.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Stage.h"

namespace {
/// What draws on one screen; destroyed with it.
struct Easel {
    unsigned card = Screen::CardNumber();
    BatchPainter painter;
    BatchShader shader;
    bool isPainted = true;  // on the hidden picture

    void Paint() {
        if (isPainted) return;
        isPainted = true;
        Canvas::Begin(painter.Frame().canvas);
        shader.Draw(painter.Frame());
    }
};

/// None without a screen.
Easel* TheEasel() {
    auto& easel = Static<std::unique_ptr<Easel>>();
    if (!Screen::IsOpen())
        easel.reset();
    else if (!easel || easel->card != Screen::CardNumber())
        easel = std::make_unique<Easel>();
    return easel.get();
}
}  // namespace

void DrawnFrame::Draw() {
    Easel* easel = TheEasel();
    if (!easel) return;
    GlyphAtlas::Get().Tidy();
    easel->painter.Begin({float(Screen::Width()), float(Screen::Height())});
    for (const Ref<Camera>& camera : Camera::All()) {
        easel->painter.Show(camera->View());
        Stage::Get().Draw(easel->painter, *camera);
    }
    easel->isPainted = false;
    if (!Screen::HasWindow()) return;
    Canvas::BeginInWindow(easel->painter.Frame().canvas);
    easel->shader.Draw(easel->painter.Frame());
    Canvas::Show();
}

Image DrawnFrame::Read() {
    Easel* easel = TheEasel();
    if (!easel) return {};
    easel->Paint();
    return Canvas::Read();
}

int DrawnFrame::BatchCount() {
    Easel* easel = TheEasel();
    if (!easel) return 0;
    const Batches& frame = easel->painter.Frame();
    return int(frame.batches.size()) + !frame.coverCorners.empty();
}
