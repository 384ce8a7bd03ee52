#pragma once
#include <cstdint>
#include <exception>
#include <optional>
#include <string_view>

#include "core/app/Faults.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Ref.h"

class Camera;
class Node;
class UiLabel;

/// Helpers for the interface.
class GuiManager {
public:
    static void ErrorMessage(std::string_view message) { ReportFault(message); }
    static void ErrorMessage(const std::exception& error, std::string_view message = {}) {
        ReportFault(error, message);
    }
    static void Message(std::string_view message);
    /// True in a development build.
    static bool IsErrorPopupEnabled();

    /// The scene's interface, and its camera; none (logged) if there is none.
    static Ref<Node> UIRoot();
    static Ref<Camera> UICamera();
    /// For developers: hides or shows the interface.
    static void ToggleUI();
    /// The place on the board behind a part of the interface.
    static Vector3 GetWorldPositionOfGUI(Ref<Node> part);
    static Vector2 GetScreenCenterInScreenSpace();
    /// In the middle of the screen, in whole pixels.
    static Rect GetScreenSpaceRectOfSize(int pixelWidth, int pixelHeight);
    static Vector3 GetScreenCenterInWorldSpace();
    /// A part of the screen, given as shares of its size from the lower left, in whole pixels.
    static Rect GetScreenSpaceRectByRatio(float startX, float startY, float endX, float endY);
    /// The same as an area on the board behind it. It starts at the upper left, so its height is negative.
    static Rect GetWorldSpaceRectOfScreenByRatio(float startX, float startY, float endX, float endY);
    /// Converts a length from interface units to pixels on the current screen.
    static float GuiPixelsToScreenPixels(float guiPixels);
    /// Whether the game uses the layout for wide screens, or the one for tablets.
    static bool Aspect16x9();
    static bool Aspect4x3() { return !Aspect16x9(); }

    static constexpr int k_numUINumberSteps = 25, k_numUINumberStepsForNegativeDeltas = 2;
    /// The number on a label, whatever separators the language uses.
    static std::optional<int64_t> NumberOn(const UiLabel& label);
    /// Moves the number on a label one step towards its target; call it each frame until it returns false.
    static bool UpdateUINumberIncrementally(const Ref<UiLabel>& label, uint64_t target,
                                            int steps = k_numUINumberSteps);
    /// The same, but faster when going down.
    static bool UpdateCurrencyIncrementally(const Ref<UiLabel>& label, uint64_t target);
    /// The same for a level's points. Bonus points make their sound at their destination.
    static void Update_Points(const Ref<UiLabel>& label, uint64_t points, Ref<Node> flyTarget);
    /// Treats points counted from now on as bonus points.
    static void SwapToBonusPointSoundAndVFX();
};
