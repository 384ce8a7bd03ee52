#pragma once
#include "engine/core/Static.h"
#include "engine/motion/Tweens.h"

class DrawnObject;

/// `StopTweensOfTypeOn` ends all motions whose `TweenKind` begins with such a name.
ENUM(TweenTypeID, Punch, PunchScale, Move, MoveBy, Scale, ScaleBy, Rotate, RotateBy)

/// The growth is relative to the object's resting scale.
struct PunchScaleOptions {
    float seconds = 1.5f;
    float xGrowth = 0.5f, yGrowth = 0.5f;
    bool resetToRestingScaleFirst = true;  // otherwise it starts at the current scale
};

/// The game's short motions, with their tuned defaults. Positions of a drawn object are animated on a
/// separate node, so that its root stays in place; scale and rotation change on its own node.
struct Tween {
    struct Statics {
        Ref<Node> s_cameraFadeObject;
        TweenHandle fade;
    };
    static Statics& S() { return Static<Statics>(); }

    // ---- Punches: a jolt that wobbles back ----
    static void PunchScale(Ref<DrawnObject> object, std::string_view name, PunchScaleOptions options = {});
    static void PunchScale(Ref<Node> node, std::string_view name, float seconds, float xyGrowth);
    static void PunchScale(Ref<Node> node, std::string_view name, float magnitude = 1) {
        PunchScale(node, name, 1.5f * magnitude, 0.5f * magnitude);
    }
    static void PunchPosition(Ref<Node> node, std::string_view name, float seconds, float x, float y,
                              TweenLoop loop = TweenLoop::None);
    /// The growth for a scale that is the same on both axes.
    static float GetRelativeScaleFactor(Ref<DrawnObject> object, float xyGrowth);
    static bool ObjectHasScaleAnimPlaying(Ref<DrawnObject> object);
    static bool ObjectHasScaleAnimPlaying(Ref<Node> node) { return Tweens::IsScaling(node); }

    // ---- Shakes and fades; without a camera, camera shakes do nothing ----
    static void ShakePosition(Ref<Node> node, std::string_view name, float xAmount, float yAmount);
    static void ShakeCamera(float amount, float seconds);
    static void ShakeCamera(float scale = 1) { ShakeCamera(0.05f * scale, 0.5f * scale); }
    static void ShakeCamera_LandKilled() { ShakeCamera(0.05f, 1); }
    static void ShakeCamera_Defeated() { ShakeCamera(0.12f, 5); }
    /// For something heavy that lands.
    static void ShakeCamera_VerticalImpact(float amount = 0.075f);
    static void TryAddCameraFadeObject();
    static void FadeCameraOut(float seconds);
    static void FadeCameraIn(float seconds);

    // ---- Moves, scalings and turns around z, in degrees; in the parent's space unless stated ----
    static void MoveTo(Ref<Node> node, std::string_view name, bool isLocal, float seconds, float x, float y);
    static void MoveTo(Ref<DrawnObject> object, std::string_view name, float seconds, float x, float y);
    /// Moves the object itself; afterwards its depth matches the new place.
    static void MoveTo_Root(Ref<DrawnObject> object, std::string_view name, float seconds, float x, float y);
    static void MoveBy(Ref<Node> node, std::string_view name, float seconds, float x, float y, TweenLoop loop,
                       Ease ease);
    static void MoveBy(Ref<DrawnObject> object, std::string_view name, float seconds, float x, float y,
                       TweenLoop loop, Ease ease = Ease::OutQuad);
    static void ScaleBy(Ref<Node> node, std::string_view name, float seconds, float multiplier,
                        TweenLoop loop, Ease ease);
    static void ScaleBy(Ref<DrawnObject> object, std::string_view name, float seconds, float multiplier,
                        TweenLoop loop, Ease ease = Ease::OutQuad);
    static void ScaleTo(Ref<Node> node, std::string_view name, float seconds, float x, float y,
                        TweenLoop loop);
    static void ScaleTo(Ref<DrawnObject> object, std::string_view name, float seconds, float x, float y,
                        TweenLoop loop);
    static void ScaleTo_Root(Ref<DrawnObject> object, std::string_view name, float seconds, float x, float y,
                             TweenLoop loop);
    static void ScaleToZero(Ref<DrawnObject> object, std::string_view name, float seconds) {
        ScaleTo(object, name, seconds, 0, 0, TweenLoop::None);
    }
    static void RotateBy(Ref<Node> node, std::string_view name, float seconds, float degrees, TweenLoop loop,
                         Ease ease);
    static void RotateBy(Ref<DrawnObject> object, std::string_view name, float seconds, float degrees,
                         TweenLoop loop, Ease ease = Ease::OutQuad);
    /// Calls back at the end of every leg.
    static void RotateByWithCallback(Ref<DrawnObject> object, std::string_view name, float seconds,
                                     float degrees, TweenLoop loop, Ease ease, Callback<void()> onLeg);
    static void RotateTo(Ref<DrawnObject> object, std::string_view name, float seconds, float degrees);

    // ---- Coming to rest ----
    /// Ends all motions of an object except those of its root, and puts it at rest.
    static void StopTweensOn(Ref<DrawnObject> object);
    static void StopTweensOfTypeOn(Ref<DrawnObject> object, TweenTypeID type);
    // The object's idle motion, if it has one.
    static void StopBaseAnims(Ref<DrawnObject> object);
    static void DisableBaseAnims(Ref<DrawnObject> object);
    static void EnableBaseAnims(Ref<DrawnObject> object);
    static void EaseBackToOriginalPosition(Ref<DrawnObject> object);
    static void EaseBackToOriginalScale(Ref<DrawnObject> object);
    static void EaseBackToOriginalRotation(Ref<DrawnObject> object);
    static void EaseBackToOriginalEverything(Ref<DrawnObject> object);
};
