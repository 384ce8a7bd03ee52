#pragma once
#include "engine/core/Component.h"

class DrawnObject;

/// A thing that gives loot for a film, as often a day as its kind says. A tap on it shows the button over it,
/// the next one takes it away.
class WatchVideoAds : public Component {
public:
    void Start() override;
    void OnDestroy() override;
    /// False when no film is left.
    bool ToggleButton();
    void OnUpgradeClicked();

private:
    void HideButton();
    void Watch();
    void Reward(int token, bool isRewarded);

    Ref<DrawnObject> m_object;
    Ref<Node> m_directUpgradeUI;
};
