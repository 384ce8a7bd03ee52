#include "engine/platform/DeveloperPanel.h"

#include <algorithm>
#include <tuple>

#include "engine/core/Errors.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Preferences.h"
#include "engine/input/Input.h"
#include "engine/platform/OptionsView.h"

namespace {
constexpr const char* k_pins = "DevPanelPinnedList";

struct Panel {
    std::vector<DeveloperOption> options;
    Shared<DeviceView> view;
    Event<bool> shownChanged;

    static Panel& Get() { return Static<Panel>(); }
    DeveloperOption& Find(std::string_view name) {
        auto found = std::ranges::find(options, name, &DeveloperOption::name);
        if (found == options.end()) throw RangeError("there is no option " + std::string(name));
        return *found;
    }
};

bool Has(std::string_view name) {
    return std::ranges::count(DeveloperPanel::Options(), name, &DeveloperOption::name) > 0;
}

/// Nothing to see: it only watches.
class CornerTaps : public DeviceView {
public:
    void Draw(DeviceCanvas&) override {}
    bool Update() override {
        bool isTapped = Input::WentDown("MainAction") && IsCorner(Input::MousePosition());
        for (const Touch& touch : Input::Touches())
            isTapped |= touch.phase == TouchPhase::Began && IsCorner(touch.position);
        if (!isTapped) return true;
        m_taps = Time::FrameClock() - m_last < k_pause ? m_taps + 1 : 1;
        m_last = Time::FrameClock();
        if (m_taps % 3 == 0) DeveloperPanel::Show(!DeveloperPanel::IsShown());
        return true;
    }

private:
    static constexpr double k_pause = 0.5;  // seconds between two taps, at the most

    static bool IsCorner(Vector2 pixels) {
        float size = float(Screen::Height()) / 8;
        return pixels.x < size && pixels.y > float(Screen::Height()) - size;
    }

    int m_taps = 0;
    double m_last = -k_pause;
};
}  // namespace

void DeveloperPanel::Add(std::string_view category, std::vector<DeveloperOption> options) {
    auto& all = Panel::Get().options;
    for (DeveloperOption& option : options) {
        if (Has(option.name)) throw InvalidOperation("two options are called " + option.name);
        option.category = category;
        auto place = std::ranges::upper_bound(all, option, [](const auto& a, const auto& b) {
            return std::tie(a.category, a.order) < std::tie(b.category, b.order);
        });
        all.insert(place, std::move(option));
    }
}

const std::vector<DeveloperOption>& DeveloperPanel::Options() {
    return Panel::Get().options;
}

void DeveloperPanel::Use(std::string_view name, const std::string& value) {
    const DeveloperOption& option = Panel::Get().Find(name);
    if (option.kind != OptionKind::Action && !option.set) throw InvalidOperation("the option is only shown");
    option.kind == OptionKind::Action ? option.run() : option.set(value);
}

void DeveloperPanel::Pin(std::string_view name, bool isPinned) {
    Panel::Get().Find(name).isPinned = isPinned;
}
std::vector<std::string> DeveloperPanel::Pinned() {
    std::vector<std::string> names;
    for (const DeveloperOption& option : Options())
        if (option.isPinned) names.push_back(option.name);
    return names;
}
void DeveloperPanel::SavePins() {
    Preferences::SetText(k_pins, ToJson(Pinned()).Text());
    Preferences::SaveSoon();
}
void DeveloperPanel::LoadPins() {
    std::string pins = Preferences::GetText(k_pins);
    if (pins.empty()) return;
    for (const std::string& name :
         FromJsonText<std::vector<std::string>>(pins).value_or(std::vector<std::string>()))
        if (Has(name)) Pin(name);
}

void DeveloperPanel::Show(bool isShown) {
    if (isShown == IsShown()) return;
    LogWarning(isShown ? "the developer's panel is open" : "the developer's panel is closed");
    Panel& panel = Panel::Get();
    if (isShown) {
        panel.view = Make<OptionsView>();
        DeviceLayer::Show(panel.view);
    } else {
        DeviceLayer::Hide(panel.view);
        panel.view = nullptr;
    }
    panel.shownChanged.CallEach("the notice of the developer's panel", isShown);
}
bool DeveloperPanel::IsShown() {
    return bool(Panel::Get().view);
}
Event<bool>& DeveloperPanel::ShownChanged() {
    return Panel::Get().shownChanged;
}
void DeveloperPanel::EnableGesture() {
    LoadPins();
    DeviceLayer::Show(Make<CornerTaps>());
}
