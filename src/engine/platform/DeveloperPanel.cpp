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
#include "engine/platform/OptionsView.h"

namespace {
constexpr const char* k_pins = "DevPanelPinnedList";

struct Panel {
    std::vector<DeveloperOption> options;
    Event<std::string> changed;
    Shared<DeviceView> view;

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

/// Invisible: the corner belongs to the developer, so taps there don't reach the game.
class CornerTaps : public DeviceView {
public:
    void Draw(DeviceCanvas&) override {}
    bool Covers(Vector2 point) const override {
        constexpr float k_size = 48;
        const float top = DeviceLayer::HalfHeight();
        return point.x < k_size - top * Screen::Aspect() && point.y > top - k_size;
    }
    void Follow(Vector2, Vector2, bool isOver) override {
        constexpr double k_pause = 0.5;  // maximum seconds between two taps
        if (!isOver) return;
        m_taps = Time::FrameClock() - m_last < k_pause ? m_taps + 1 : 1;
        m_last = Time::FrameClock();
        if (m_taps == 3) DeveloperPanel::Show(true);
    }

private:
    int m_taps = 0;
    double m_last = 0;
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
    if (option.kind != OptionKind::Action && !option.set) throw InvalidOperation("the option is read-only");
    if (option.kind == OptionKind::Action) return option.run();
    option.set(option.WithinBounds(value));
    OnPropertyChanged()(option.name);
}
Event<std::string>& DeveloperPanel::OnPropertyChanged() {
    return Panel::Get().changed;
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
}
bool DeveloperPanel::IsShown() {
    return bool(Panel::Get().view);
}
void DeveloperPanel::EnableGesture() {
    LoadPins();
    DeviceLayer::Show(Make<CornerTaps>());
}
