#include "core/app/ZoUtils.h"

#include <algorithm>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/platform/Device.h"
#include "engine/text/Hashes.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "engine/text/Utf8.h"
#include "foundation/GlobalHelpers.h"
#include "platform/Component_NGUI_ModalRateApp.h"

namespace {
constexpr const char* k_dragonNameBaseLocKey = "DragonName/Name_";
constexpr int k_maxDragonNameIndex = 277, k_longestName = 20;

/// The recent number of frames per second.
class FPSCounterMB : public Component {
public:
    void Update() override {
        ++frames;
        double seconds = Time::FrameClock() - m_start;
        if (seconds < frequency) return;
        sFPS = FixedText(frames / seconds, nbDecimal);
        m_start = Time::FrameClock();
        frames = 0;
    }
    const std::string& FramePerSecond() const { return sFPS; }

private:
    static constexpr int nbDecimal = 1;
    static constexpr double frequency = 0.5;  // seconds
    double m_start = Time::FrameClock();
    int frames = 0;
    std::string sFPS;
};
struct Counter {
    Ref<FPSCounterMB> frames;
};

std::vector<int> ParseVersion(std::string_view version) {
    std::string text = version.empty() ? Build::Version() : std::string(version);
    std::vector<int> numbers;
    for (std::string_view rest = text;; rest.remove_prefix(1)) {
        size_t end = std::min(rest.find('.'), rest.size());
        numbers.push_back(Parse<int>(rest.substr(0, end)));
        rest.remove_prefix(end);
        if (rest.empty()) break;
    }
    if (numbers.size() < 2 || numbers.size() > 4 || std::ranges::min(numbers) < 0)
        throw FormatError("no version: " + text);
    return numbers;
}
}  // namespace

int ZoUtils::CompareAppVersions(std::string_view a, std::string_view b) {
    std::vector<int> first = ParseVersion(a), second = ParseVersion(b);
    return first < second ? -1 : first > second;
}

void ZoUtils::OpenFablecrestStorePage() {
    LogInfo("Opening app store page.");
    Component_NGUI_ModalRateApp::openAPPinMarket("com.orvelle.fablecrest");
}

std::string ZoUtils::GetFramesPerSecond() {
    Ref<FPSCounterMB> counter = Static<Counter>().frames;
    return counter ? counter->FramePerSecond() : "";
}

void ZoUtils::CreateFPSCounter() {
    if (Static<Counter>().frames) return;
    Ref<Node> node = Node::Create("_quill_fps_counter");
    node->KeepAcrossScenes();
    Static<Counter>().frames = node->AddComponent<FPSCounterMB>();
}

std::string ZoUtils::GenerateRandomPlayerName() {
    int number = GlobalHelpers::RandomInt(0, k_maxDragonNameIndex);
    std::string text = Localization::Get(k_dragonNameBaseLocKey + ToText(number)), name;
    std::erase(text, '"');
    text += NewGuid().substr(0, 8);
    std::string_view rest = text;
    for (int i = 0; i < k_longestName && !rest.empty(); ++i) AppendCharacter(name, TakeCharacter(rest));
    return name;
}
