#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"

class DrawnObject;

/// A thing that gives loot for watching a film, as often per day as its kind says. A tap shows the button
/// over it, the next one hides it.
class WatchVideoAds : public Component {
public:
    /// Renews the thing's films if a new day has begun.
    static void RenewFilms(DrawnObject& object);
    void Start() override;
    void OnDestroy() override;
    /// False if no film is left today.
    bool ToggleButton();
    void OnUpgradeClicked();

private:
    void HideButton();
    Task<> Watch();
    void Reward();

    Ref<DrawnObject> m_object;
    Ref<Node> m_directUpgradeUI;
};
