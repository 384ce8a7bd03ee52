#pragma once
#include <deque>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Static.h"

/// For developers: makes the game as slow as on a weak device, by doing useless work.
class LowFramerateSimulator : public Component {
public:
    struct Options {
        float m_targetFPS = 5;
        float m_lagSpikeEveryNSeconds = 0;  // 0: never
    };
    static Options& S() { return Static<Options>(); }

    /// Stays on through scene changes.
    static void Switch(bool on);
    static bool IsOn();
    static std::string Text();  // its current state; empty while it is off

    void Update() override;
    /// After frames that were too short it does more work, after frames that were too long less.
    void Measure(float frameSeconds);
    int WasterLoops() const { return m_numWasterLoops; }

private:
    void WasteTime(int times) const;

    std::deque<float> m_recentFrameTimes;  // real seconds
    int m_numWasterLoops = 0;
    double m_frameStart = 0, m_lastSpike = 0;
};
