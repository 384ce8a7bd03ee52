#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"

class DrawnObject;

/// A thing that gives loot for a film, as often a day as its kind says. A tap on it shows the button over it,
/// the next one takes it away.
class WatchVideoAds : public Component {
public:
    /// Gives the thing its films of a new day, if one has begun.
    static void RenewFilms(DrawnObject& object);
    void Start() override;
    void OnDestroy() override;
    /// False when no film is left.
    bool ToggleButton();
    void OnUpgradeClicked();

private:
    void HideButton();
    Task<> Watch();
    void Reward();

    Ref<DrawnObject> m_object;
    Ref<Node> m_directUpgradeUI;
};
