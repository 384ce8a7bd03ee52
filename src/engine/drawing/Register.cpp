#include "engine/drawing/Register.h"

#include "engine/core/Frame.h"
#include "engine/drawing/Backdrop.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/DrawnFrame.h"
#include "engine/drawing/FadeLayer.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/SortingGroup.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/TextMesh.h"

void RegisterDrawing() {
    RegisterComponent<Camera>();
    RegisterComponent<SpriteRenderer>();
    RegisterComponent<Backdrop>();
    RegisterComponent<SortingGroup>();
    RegisterComponent<TextMesh>();
    RegisterComponent<ParticleSystem>();
    RegisterComponent<FadeLayer>();
    AddToFrame(FrameStep::Draw, DrawnFrame::Draw);
}
