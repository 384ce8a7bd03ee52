#include "devtools/LowFramerateSimulator.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <random>

#include "engine/core/Node.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"

namespace {
struct Running {
    Ref<LowFramerateSimulator> simulator;
};
}  // namespace

bool LowFramerateSimulator::IsOn() {
    return bool(Static<Running>().simulator);
}

void LowFramerateSimulator::Switch(bool on) {
    if (on == IsOn()) return;
    Ref<LowFramerateSimulator>& simulator = Static<Running>().simulator;
    if (!on) return Destroy(std::exchange(simulator, nullptr)->GetNode());
    Ref<Node> node = Node::Create("LowFramerateSimulator");
    node->KeepAcrossScenes();
    simulator = node->AddComponent<LowFramerateSimulator>();
}

std::string LowFramerateSimulator::Text() {
    if (!IsOn()) return "";
    const auto& times = Static<Running>().simulator->m_recentFrameTimes;
    float sum = std::accumulate(times.begin(), times.end(), 0.f);
    return fmt::format("{:.1f} fps wanted, {:.1f} reached with {} loops\n", S().m_targetFPS,
                       sum > 0 ? float(times.size()) / sum : 0,
                       Static<Running>().simulator->m_numWasterLoops);
}

void LowFramerateSimulator::Update() {
    // Not the frame's clock, which doesn't follow real time in headless runs.
    double now = Time::Reading();
    if (m_frameStart > 0)
        Measure(float(now - m_frameStart));
    else
        m_lastSpike = now;
    m_frameStart = now;
    WasteTime(1);
    if (S().m_lagSpikeEveryNSeconds <= 0 || now - m_lastSpike < S().m_lagSpikeEveryNSeconds) return;
    WasteTime(60);
    m_lastSpike = Time::Reading();
}

void LowFramerateSimulator::Measure(float frameSeconds) {
    constexpr size_t K_LIST_SIZE = 10;
    constexpr int K_LOOP_DELTA = 10000;
    constexpr float K_ALLOWED_VARIANCE = 0.03f;
    if (m_recentFrameTimes.size() == K_LIST_SIZE) m_recentFrameTimes.pop_front();
    m_recentFrameTimes.push_back(frameSeconds);
    float share = 1 / (frameSeconds * S().m_targetFPS);  // relative to the wanted frame rate
    if (std::abs(1 - share) <= K_ALLOWED_VARIANCE) return;
    m_numWasterLoops = std::max(0, m_numWasterLoops + (share > 1 ? K_LOOP_DELTA : -K_LOOP_DELTA));
}

void LowFramerateSimulator::WasteTime(int times) const {
    std::minstd_rand random;  // the game's own generator would change the player's luck
    for (int64_t left = int64_t(m_numWasterLoops) * times; left > 0; --left) random.discard(2);
    [[maybe_unused]] volatile auto keptByTheCompiler = random();
}
