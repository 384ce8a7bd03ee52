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

/// The interface's toolbox.
class GuiManager {
public:
    static void ErrorMessage(std::string_view message) { ReportFault(message); }
    static void ErrorMessage(const std::exception& error, std::string_view message = {}) {
        ReportFault(error, message);
    }
    static void Message(std::string_view message);
    /// True in a development build.
    static bool IsErrorPopupEnabled();

    /// The scene's interface, and the camera that sees it; none, logged, without one.
    static Ref<Node> UIRoot();
    static Ref<Camera> UICamera();
    /// For developers: hides the interface, or shows it again.
    static void ToggleUI();
    /// Where the board lies behind a part of the interface.
    static Vector3 GetWorldPositionOfGUI(Ref<Node> part);
    static Vector2 GetScreenCenterInScreenSpace();
    /// In the middle of the screen, in whole pixels.
    static Rect GetScreenSpaceRectOfSize(int pixelWidth, int pixelHeight);
    static Vector3 GetScreenCenterInWorldSpace();
    /// A part of the screen, by shares of its size from the lower left, in whole pixels.
    static Rect GetScreenSpaceRectByRatio(float startX, float startY, float endX, float endY);
    /// The same as the board lies behind it. It begins at the upper left corner, so its height is negative.
    static Rect GetWorldSpaceRectOfScreenByRatio(float startX, float startY, float endX, float endY);
    /// A length in units of the interface, on the present screen.
    static float GuiPixelsToScreenPixels(float guiPixels);
    /// Whether the game is laid out for a wide screen, or for one of a tablet.
    static bool Aspect16x9();
    static bool Aspect4x3() { return !Aspect16x9(); }

    static constexpr int k_numUINumberSteps = 25, k_numUINumberStepsForNegativeDeltas = 2;
    /// What a label counts, whatever the language puts between the digits.
    static std::optional<int64_t> NumberOn(const UiLabel& label);
    /// Moves the number in a label a step towards its target; called each frame until it answers false.
    static bool UpdateUINumberIncrementally(const Ref<UiLabel>& label, uint64_t target,
                                            int steps = k_numUINumberSteps);
    /// The same, quicker downwards.
    static bool UpdateCurrencyIncrementally(const Ref<UiLabel>& label, uint64_t target);
    /// The same for the points of a level. Bonus points are heard where points fly to.
    static void Update_Points(const Ref<UiLabel>& label, uint64_t points, Ref<Node> flyTarget);
    /// The points that count up from now on are bonus points.
    static void SwapToBonusPointSoundAndVFX();
};
