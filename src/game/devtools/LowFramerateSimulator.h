#pragma once
#include <deque>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Static.h"

/// For developers: the game runs as on a slow device, because it does work that nobody needs.
class LowFramerateSimulator : public Component {
public:
    struct Options {
        float m_targetFPS = 5;
        float m_lagSpikeEveryNSeconds = 0;  // 0: never
    };
    static Options& S() { return Static<Options>(); }

    /// Through all scenes.
    static void Switch(bool on);
    static bool IsOn();
    static std::string Text();  // how it goes; empty while it is off

    void Update() override;
    /// After a frame that was too short there is more work in each, after one too long less.
    void Measure(float frameSeconds);
    int WasterLoops() const { return m_numWasterLoops; }

private:
    void WasteTime(int times) const;

    std::deque<float> m_recentFrameTimes;  // real seconds
    int m_numWasterLoops = 0;
    double m_frameStart = 0, m_lastSpike = 0;
};
