#include "ui/GuiManager.h"

#include <algorithm>
#include <string>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/Device.h"
#include "engine/text/Numbers.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiTouchBox.h"

bool GuiManager::IsErrorPopupEnabled() {
    return Build::IsDevelopment();
}

void GuiManager::ErrorMessage(std::string_view message) {
    if (IsErrorPopupEnabled()) LogError(std::string(message) + "\n" + StackText());
}

void GuiManager::Message(std::string_view message) {
    if (IsErrorPopupEnabled()) LogError(message);
}

void GuiManager::ErrorMessage(const std::exception& error, std::string_view message) {
    std::string type = Demangled(typeid(error).name());
    std::string text = message.empty() ? error.what() : std::string(message) + " " + error.what();
    CrashReports::Custom(type, text, StackText());
}

bool GuiManager::Aspect4x3() {
    return Screen::Aspect() < 1.5f;
}

Ref<Camera> GuiManager::UICamera() {
    auto found = FindComponent<UiEventCamera>();
    if (!found) LogError("An instance of Camera under UIRoot is needed in the scene, but there is none.");
    return found ? found->GetComponent<Camera>() : nullptr;
}

namespace {
Vector3 ToGameWorld(Vector2 pixels) {
    Ref<Camera> camera = Camera::Main();
    return camera->ScreenToWorld({pixels.x, pixels.y, -camera->GetNode()->Position().z});
}
}  // namespace

Vector3 GuiManager::GetWorldPositionOfGUI(Ref<Node> part) {
    Vector3 pixels = UICamera()->WorldToScreen(part->Position());
    return ToGameWorld({pixels.x, pixels.y});
}

Vector3 GuiManager::GetScreenCenterInWorldSpace() {
    return ToGameWorld(Vector2{float(Screen::Width()), float(Screen::Height())} * 0.5f);
}

Rect GuiManager::GetWorldSpaceRectOfScreenByRatio(float startX, float startY, float endX, float endY) {
    Vector2 size{float(Screen::Width()), float(Screen::Height())};
    Vector3 from = ToGameWorld({size.x * startX, size.y * startY}),
            to = ToGameWorld({size.x * endX, size.y * endY});
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

bool GuiManager::UpdateUINumberIncrementally(const Ref<UiLabel>& label, uint64_t target, int steps) {
    auto shown = TryParse<uint64_t>(label->Text(), true);
    if (!shown) ErrorMessage("Error trying to convert a number label to an int: " + label->Text());
    if (!shown || *shown == target) return false;
    uint64_t way = *shown < target ? target - *shown : *shown - target;
    uint64_t step = std::max<uint64_t>(way / uint64_t(steps), 1);
    label->SetText(FixedText(*shown < target ? *shown + step : *shown - step, 0, true));
    return true;
}

bool GuiManager::UpdateCurrencyIncrementally(const Ref<UiLabel>& label, uint64_t target) {
    bool falls = TryParse<uint64_t>(label->Text(), true).value_or(0) > target;
    return UpdateUINumberIncrementally(label, target,
                                       falls ? k_numUINumberStepsForNegativeDeltas : k_numUINumberSteps);
}
