#pragma once
#include <string>
#include <vector>

#include "engine/ui/UiLabel.h"
#include "foundation/Singleton.h"

/// Opens one place after another, by its button or the key N, and shows how long each takes. Stays on the
/// screen until switched off.
class PerfTest_LoadScene : public Singleton<PerfTest_LoadScene> {
public:
    static void Switch(bool on);

    void Start() override;
    void Update() override;
    void GoToNextScene() { _goToNextScene = true; }
    static void Describe(Fields<PerfTest_LoadScene>& fields);

private:
    void LoadNext();
    bool IsThere() const;
    void ShowNext();
    const std::string& NameAt(int index) const;

    std::vector<std::string> _sceneList;  // levels, and scenes without a level
    Ref<UiLabel> _textStopwatchLabel, _textStopwatch, _textButton;
    int _sceneIndex = -1;
    bool _goToNextScene = false, _didLoadNextScene = false;
    double _stopwatch = 0;  // when loading began
};
