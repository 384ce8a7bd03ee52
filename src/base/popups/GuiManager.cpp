#include "popups/GuiManager.h"

#include <algorithm>
#include <optional>
#include <string>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Static.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/platform/CrashReports.h"
#include "engine/platform/Device.h"
#include "engine/text/Numbers.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiPanel.h"
#include "engine/ui/UiTouchBox.h"
#include "foundation/GlobalHelpers.h"
#include "popups/HangingTags.h"
#include "sound/AudioManager.h"

bool GuiManager::IsErrorPopupEnabled() {
    return Build::IsDevelopment();
}

void GuiManager::Message(std::string_view message) {
    if (IsErrorPopupEnabled()) LogRepeatedError(std::string(message));
}

namespace {
struct HiddenUI {
    bool isOn = false;
};
/// The only one in the scene, cached: finding it means searching through everything on the board. It is kept
/// while a developer hides it.
template <class T>
Ref<T> OfScene() {
    struct Found {
        Ref<T> component;
    };
    Ref<T>& found = Static<Found>().component;
    bool isThere = found && (found->GetNode()->IsActiveInTree() || Static<HiddenUI>().isOn);
    if (!isThere) found = FindComponent<T>();
    return found;
}
}  // namespace

Ref<Node> GuiManager::UIRoot() {
    Ref<UiRoot> found = OfScene<UiRoot>();
    if (!found) LogError("An instance of UIRoot is needed in the scene, but there is none.");
    return found ? found->GetNode() : nullptr;
}

void GuiManager::ToggleUI() {
    Ref<Node> root = UIRoot();
    if (!root || !UICamera()) return;  // both are cached from now on
    Static<HiddenUI>().isOn = root->IsActiveSelf();
    root->SetActive(!root->IsActiveSelf());
}

Ref<Camera> GuiManager::UICamera() {
    Ref<UiEventCamera> found = OfScene<UiEventCamera>();
    if (!found) LogError("An instance of Camera under UIRoot is needed in the scene, but there is none.");
    return found ? found->GetComponent<Camera>() : nullptr;
}

namespace {
struct Points {
    bool areBonus = false;  // whether the points being counted are bonus points
};

Vector3 ToGameWorld(Vector2 pixels) {
    Ref<Camera> camera = Camera::Main();
    return camera->ScreenToWorld({pixels.x, pixels.y, -camera->GetNode()->Position().z});
}
}  // namespace

Vector3 GuiManager::GetWorldPositionOfGUI(Ref<Node> part) {
    Vector3 pixels = UICamera()->WorldToScreen(part->Position());
    return ToGameWorld({pixels.x, pixels.y});
}

Vector2 GuiManager::GetScreenCenterInScreenSpace() {
    return Vector2{float(Screen::Width()), float(Screen::Height())} * 0.5f;
}
Rect GuiManager::GetScreenSpaceRectOfSize(int pixelWidth, int pixelHeight) {
    return {float(std::max(0, (Screen::Width() - pixelWidth) / 2)),
            float(std::max(0, (Screen::Height() - pixelHeight) / 2)), float(pixelWidth), float(pixelHeight)};
}
Vector3 GuiManager::GetScreenCenterInWorldSpace() {
    return ToGameWorld(GetScreenCenterInScreenSpace());
}

Rect GuiManager::GetScreenSpaceRectByRatio(float startX, float startY, float endX, float endY) {
    auto part = [](int pixels, float share) { return float(int(float(pixels) * share)); };
    return {part(Screen::Width(), startX), part(Screen::Height(), startY),
            part(Screen::Width(), endX - startX), part(Screen::Height(), endY - startY)};
}
Rect GuiManager::GetWorldSpaceRectOfScreenByRatio(float startX, float startY, float endX, float endY) {
    Rect pixels = GetScreenSpaceRectByRatio(startX, startY, endX, endY);
    Vector3 from = ToGameWorld({pixels.x, pixels.y + pixels.height}),
            to = ToGameWorld({pixels.x + pixels.width, pixels.y});
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

float GuiManager::GuiPixelsToScreenPixels(float guiPixels) {
    return guiPixels * float(Screen::Height()) / UiRoot::Height();
}

bool GuiManager::Aspect16x9() {
    return Screen::Aspect() >= 1.6777778f;
}

std::optional<int64_t> GuiManager::NumberOn(const UiLabel& label) {
    std::string digits = label.Text();
    std::erase_if(digits, [](char c) { return c != '-' && (c < '0' || c > '9'); });
    return TryParse<int64_t>(digits);
}

bool GuiManager::UpdateUINumberIncrementally(const Ref<UiLabel>& label, uint64_t target, int steps) {
    std::optional<int64_t> number = NumberOn(*label);
    if (!number)
        ReportFault("Error trying to convert " + label->GetNode()->Name() +
                    " number label to an int: " + label->Text());
    uint64_t shown = uint64_t(number.value_or(0));
    if (!number || shown == target) return false;
    uint64_t way = shown < target ? target - shown : shown - target;
    uint64_t step = std::max<uint64_t>(way / uint64_t(steps), 1);
    if (shown < target)
        if (auto tag = label->GetComponentInParent<HangingTag>()) tag->NumberGrows();
    label->SetText(GlobalHelpers::FormatWithCommas(int64_t(shown < target ? shown + step : shown - step)));
    return true;
}

bool GuiManager::UpdateCurrencyIncrementally(const Ref<UiLabel>& label, uint64_t target) {
    bool falls = uint64_t(NumberOn(*label).value_or(0)) > target;
    return UpdateUINumberIncrementally(label, target,
                                       falls ? k_numUINumberStepsForNegativeDeltas : k_numUINumberSteps);
}

void GuiManager::Update_Points(const Ref<UiLabel>& label, uint64_t points, Ref<Node> flyTarget) {
    if (label->Text().empty())
        return label->SetText(GlobalHelpers::FormatWithCommas(int64_t(points)));  // the previous ones
    bool& areBonus = Static<Points>().areBonus;
    if (!UpdateUINumberIncrementally(label, points))
        areBonus = false;
    else if (areBonus)
        AudioManager::PlayAt(AudioLibrary::FindClip("SFX_Points_MeterTickUp_Bonus"), flyTarget);
}

void GuiManager::SwapToBonusPointSoundAndVFX() {
    Static<Points>().areBonus = true;
}
