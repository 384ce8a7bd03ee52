#include "fx/motion/Tween.h"

#include "board/camera/CameraManager.h"
#include "core/app/Faults.h"
#include "engine/drawing/FadeLayer.h"
#include "fx/motion/Component_BaseAnimTween.h"
#include "fx/motion/Component_ShakeWatcher.h"
#include "objects/merge/DrawnObject.h"

// ---- Punches ----

void Tween::PunchScale(Ref<DrawnObject> object, std::string_view name, PunchScaleOptions options) {
    if (!object) return;
    Vector3 rest = object->m_restingScale;
    if (options.resetToRestingScaleFirst) object->GetNode()->SetLocalScale(rest);
    Tweens::Start(object->GetNode(), {.name = name,
                                      .kind = TweenKind::PunchScale,
                                      .seconds = options.seconds,
                                      .x = rest.x * options.xGrowth,
                                      .y = rest.y * options.yGrowth});
}
void Tween::PunchScale(Ref<Node> node, std::string_view name, float seconds, float xyGrowth) {
    Tweens::Start(
        node,
        {.name = name, .kind = TweenKind::PunchScale, .seconds = seconds, .x = xyGrowth, .y = xyGrowth});
}
void Tween::PunchPosition(Ref<Node> node, std::string_view name, float seconds, float x, float y,
                          TweenLoop loop) {
    Tweens::Start(
        node,
        {.name = name, .kind = TweenKind::PunchPosition, .seconds = seconds, .x = x, .y = y, .loop = loop});
}
float Tween::GetRelativeScaleFactor(Ref<DrawnObject> object, float xyGrowth) {
    return (object->m_restingScale.x + object->m_restingScale.y) * 0.5f * xyGrowth;
}
bool Tween::ObjectHasScaleAnimPlaying(Ref<DrawnObject> object) {
    return Tweens::IsScaling(object->GetNode());
}

// ---- Shakes and fades ----

void Tween::ShakePosition(Ref<Node> node, std::string_view name, float xAmount, float yAmount) {
    Tweens::Start(
        node, {.name = name, .kind = TweenKind::ShakePosition, .seconds = 0.5f, .x = xAmount, .y = yAmount});
}
void Tween::ShakeCamera(float amount, float seconds) {
    if (Ref<CameraManager> camera = CameraManager::Instance())
        Tweens::Start(camera->GetNode(), {.kind = TweenKind::ShakePosition,
                                          .isLocal = false,
                                          .seconds = seconds,
                                          .x = amount,
                                          .y = amount});
}
void Tween::ShakeCamera_VerticalImpact(float amount) {
    Ref<CameraManager> camera = CameraManager::Instance();
    if (!camera) return;
    Ref<Node> shaken = camera->GetNode();
    if (camera->ShakeHandler())
        shaken = camera->ShakeHandler()->GetNode();
    else
        ReportFault(
            "Trying to shake a camera that doesn't have a shake handler. It's best to only shake a camera's "
            "shake target, otherwise the shake will stop all normal camera movement.");
    Tweens::Start(shaken, {.kind = TweenKind::ShakePosition, .isLocal = false, .seconds = 0.5f, .y = amount});
}

void Tween::TryAddCameraFadeObject() {
    Ref<Node>& layer = S().s_cameraFadeObject;
    if (layer) return;
    layer = Node::Create("CameraFade");
    layer->KeepAcrossScenes();
    layer->SetPosition({0, 0, -9});
    layer->AddComponent<FadeLayer>();
}

namespace {
void FadeCamera(float from, float to, float seconds) {
    Tween::TryAddCameraFadeObject();
    auto layer = Tween::S().s_cameraFadeObject->GetComponent<FadeLayer>();
    Tween::S().fade.Stop();
    layer->SetOpacity(from);
    Tween::S().fade = Tweens::Start(
        ValueTween{.from = from, .to = to, .seconds = seconds, .onStep = {layer, &FadeLayer::SetOpacity}});
}
}  // namespace

void Tween::FadeCameraOut(float seconds) {
    TryAddCameraFadeObject();
    FadeCamera(S().s_cameraFadeObject->GetComponent<FadeLayer>()->Opacity(), 1, seconds);
}
void Tween::FadeCameraIn(float seconds) {
    FadeCamera(1, 0, seconds);
}

// ---- Moves, scalings and turns ----

void Tween::MoveTo(Ref<Node> node, std::string_view name, bool isLocal, float seconds, float x, float y) {
    Tweens::Start(
        node,
        {.name = name, .kind = TweenKind::MoveTo, .isLocal = isLocal, .seconds = seconds, .x = x, .y = y});
}
void Tween::MoveTo(Ref<DrawnObject> object, std::string_view name, float seconds, float x, float y) {
    MoveTo(object->m_localPositionAnimTarget, name, true, seconds, x, y);
}
void Tween::MoveTo_Root(Ref<DrawnObject> object, std::string_view name, float seconds, float x, float y) {
    Tweens::Start(object->m_root, {.name = name,
                                   .kind = TweenKind::MoveTo,
                                   .seconds = seconds,
                                   .x = x,
                                   .y = y,
                                   .onComplete = {object, [=] { object->UpdateZ(true); }}});
}
void Tween::MoveBy(Ref<Node> node, std::string_view name, float seconds, float x, float y, TweenLoop loop,
                   Ease ease) {
    Tweens::Start(node, {.name = name,
                         .kind = TweenKind::MoveBy,
                         .seconds = seconds,
                         .x = x,
                         .y = y,
                         .ease = ease,
                         .loop = loop});
}
void Tween::MoveBy(Ref<DrawnObject> object, std::string_view name, float seconds, float x, float y,
                   TweenLoop loop, Ease ease) {
    MoveBy(object->m_localPositionAnimTarget, name, seconds, x, y, loop, ease);
}
void Tween::ScaleBy(Ref<Node> node, std::string_view name, float seconds, float multiplier, TweenLoop loop,
                    Ease ease) {
    Tweens::Start(node, {.name = name,
                         .kind = TweenKind::ScaleBy,
                         .seconds = seconds,
                         .x = multiplier,
                         .y = multiplier,
                         .ease = ease,
                         .loop = loop});
}
void Tween::ScaleBy(Ref<DrawnObject> object, std::string_view name, float seconds, float multiplier,
                    TweenLoop loop, Ease ease) {
    ScaleBy(object->GetNode(), name, seconds, multiplier, loop, ease);
}
void Tween::ScaleTo(Ref<Node> node, std::string_view name, float seconds, float x, float y, TweenLoop loop) {
    Tweens::Start(
        node, {.name = name, .kind = TweenKind::ScaleTo, .seconds = seconds, .x = x, .y = y, .loop = loop});
}
void Tween::ScaleTo(Ref<DrawnObject> object, std::string_view name, float seconds, float x, float y,
                    TweenLoop loop) {
    ScaleTo(object->GetNode(), name, seconds, x, y, loop);
}
void Tween::ScaleTo_Root(Ref<DrawnObject> object, std::string_view name, float seconds, float x, float y,
                         TweenLoop loop) {
    ScaleTo(object->m_root, name, seconds, x, y, loop);
}
void Tween::RotateBy(Ref<Node> node, std::string_view name, float seconds, float degrees, TweenLoop loop,
                     Ease ease) {
    Tweens::Start(node, {.name = name,
                         .kind = TweenKind::RotateBy,
                         .seconds = seconds,
                         .x = degrees,
                         .ease = ease,
                         .loop = loop});
}
void Tween::RotateBy(Ref<DrawnObject> object, std::string_view name, float seconds, float degrees,
                     TweenLoop loop, Ease ease) {
    RotateBy(object->GetNode(), name, seconds, degrees, loop, ease);
}
void Tween::RotateByWithCallback(Ref<DrawnObject> object, std::string_view name, float seconds, float degrees,
                                 TweenLoop loop, Ease ease, Callback<void()> onLeg) {
    Tweens::Start(object->GetNode(), {.name = name,
                                      .kind = TweenKind::RotateBy,
                                      .seconds = seconds,
                                      .x = degrees,
                                      .ease = ease,
                                      .loop = loop,
                                      .onComplete = std::move(onLeg)});
}
void Tween::RotateTo(Ref<DrawnObject> object, std::string_view name, float seconds, float degrees) {
    Tweens::Start(object->GetNode(),
                  {.name = name, .kind = TweenKind::RotateTo, .seconds = seconds, .x = degrees});
}

// ---- Coming to rest ----

void Tween::StopTweensOn(Ref<DrawnObject> object) {
    Tweens::StopAll(object->GetNode());
    Tweens::StopAll(object->m_localPositionAnimTarget);
    object->RestoreLocalPositionScaleRotation();
}
void Tween::StopTweensOfTypeOn(Ref<DrawnObject> object, TweenTypeID type) {
    std::string kind = EnumText(type);
    Tweens::StopKind(object->GetNode(), kind);
    Tweens::StopKind(object->m_localPositionAnimTarget, kind);
    object->RestoreLocalPositionScaleRotation();
}

void Tween::StopBaseAnims(Ref<DrawnObject> object) {
    if (object->m_baseAnimComponent) object->m_baseAnimComponent->StopAnim();
}
void Tween::DisableBaseAnims(Ref<DrawnObject> object) {
    if (object->m_baseAnimComponent) object->m_baseAnimComponent->DisableAnim();
}
void Tween::EnableBaseAnims(Ref<DrawnObject> object) {
    if (object->m_baseAnimComponent) object->m_baseAnimComponent->EnableAnim();
}

void Tween::EaseBackToOriginalPosition(Ref<DrawnObject> object) {
    MoveTo(object, "EasePositionHome", 0.2f, object->m_originalPosition.x, object->m_originalPosition.y);
}
void Tween::EaseBackToOriginalScale(Ref<DrawnObject> object) {
    ScaleTo(object, "EaseScaleHome", 0.2f, object->m_restingScale.x, object->m_restingScale.y,
            TweenLoop::None);
}
void Tween::EaseBackToOriginalRotation(Ref<DrawnObject> object) {
    RotateTo(object, "EaseRotationHome", 0.2f, object->m_originalRotation.Angles().z);
}
void Tween::EaseBackToOriginalEverything(Ref<DrawnObject> object) {
    EaseBackToOriginalPosition(object);
    EaseBackToOriginalScale(object);
    EaseBackToOriginalRotation(object);
}
