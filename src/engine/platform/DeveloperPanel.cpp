#include "engine/platform/DeveloperPanel.h"

#include <algorithm>
#include <tuple>

#include "engine/core/Errors.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/OptionsView.h"

namespace {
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

void DeveloperPanel::Add(DeveloperOption option) {
    auto& options = Panel::Get().options;
    auto place =
        std::ranges::upper_bound(options, option, [](const DeveloperOption& a, const DeveloperOption& b) {
            return std::tie(a.category, a.order) < std::tie(b.category, b.order);
        });
    options.insert(place, std::move(option));
}

std::vector<DeveloperOption> DeveloperPanel::Options() {
    return Panel::Get().options;
}

void DeveloperPanel::Use(std::string_view name, const std::string& value) {
    DeveloperOption option = Panel::Get().Find(name);
    option.kind == OptionKind::Action ? option.run() : option.set(value);
}
void DeveloperPanel::Refuse(const std::string& value) {
    throw FormatError("the option does not take " + value);
}

void DeveloperPanel::Pin(std::string_view name, bool isPinned) {
    Panel::Get().Find(name).isPinned = isPinned;
}
std::vector<std::string> DeveloperPanel::Pinned() {
    std::vector<std::string> names;
    for (const DeveloperOption& option : Panel::Get().options)
        if (option.isPinned) names.push_back(option.name);
    return names;
}

void DeveloperPanel::Show(bool isShown) {
    if (isShown == IsShown()) return;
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
    DeviceLayer::Show(Make<CornerTaps>());
}
