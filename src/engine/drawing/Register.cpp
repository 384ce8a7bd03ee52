#include "engine/drawing/Register.h"

#include <memory>

#include "engine/core/Frame.h"
#include "engine/core/Static.h"
#include "engine/drawing/BatchPainter.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/FadeLayer.h"
#include "engine/drawing/GlyphAtlas.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/SortingGroup.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/Stage.h"
#include "engine/drawing/TextMesh.h"

namespace {
struct Drawing {
    std::unique_ptr<BatchPainter> painter;
    unsigned screen = 0;  // that the painter was made for
    int drawCalls = 0;
};

void DrawFrame() {
    if (!Canvas::Begin()) return;
    auto& drawing = Static<Drawing>();
    if (drawing.screen != Canvas::ScreenNumber()) {
        drawing.painter = std::make_unique<BatchPainter>();
        drawing.screen = Canvas::ScreenNumber();
    }
    GlyphAtlas::Get().Tidy();
    for (const Ref<Camera>& camera : Camera::All()) {
        drawing.painter->Show(camera->View(), {float(Screen::Width()), float(Screen::Height())});
        Stage::Get().Draw(*drawing.painter, *camera);
    }
    drawing.painter->Flush();
    drawing.drawCalls = drawing.painter->TakeDrawCalls();
    Canvas::Show();
}
}  // namespace

int DrawCallsOfLastFrame() {
    return Static<Drawing>().drawCalls;
}

void RegisterDrawing() {
    RegisterComponent<Camera>();
    RegisterComponent<SpriteRenderer>();
    RegisterComponent<SortingGroup>();
    RegisterComponent<TextMesh>();
    RegisterComponent<ParticleSystem>();
    RegisterComponent<FadeLayer>();
    AddToFrame(FrameStep::Draw, DrawFrame);
}
