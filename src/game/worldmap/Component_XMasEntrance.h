#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"

class DrawnObject;
class LifeTimer;
class UiLabel;

/// A thing in the camp that leads to the winter map. It disappears with the map, and leaves something behind.
class Component_XMasEntrance : public Component {
public:
    static constexpr const char* k_prefabName = "XMas_Entrance";

    void Start() override;
    /// Shows the button to the map over it, with the time left. After a tap, it closes with the info card.
    void ShowWayIn(bool isTapped);
    static void Register();

private:
    Task<> AskToGo();

    Ref<LifeTimer> m_lifeTimer;
    bool m_goesWithCard = false;
};

/// In the camp, on the winter map's tab: shows how much longer that stays. Leads to the entrance.
class Component_Land2TimedOffer : public Component {
public:
    void TryToStartLandOfferChecker();
    void OnClick();
    static void Describe(Fields<Component_Land2TimedOffer>& fields);

private:
    Task<> Watch();
    static Task<> ShowWayIn(Ref<DrawnObject> entrance);

    Ref<UiLabel> m_timeLeft;
    bool m_isWatching = false;
};
