#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"

class BoxCollider;
class Component_NGUI_DailyQuest_Progress;
class DrawnObject;
class Renderer;
class UiLabel;
class UiProgressBar;
class UiSprite;

/// Zozi's boat: there while he has an errand, otherwise a buoy marks its place.
class Component_DailyQuest_Ship : public Component {
public:
    void Start() override;
    void Update() override;
    void OnDestroy() override;
    static void Describe(Fields<Component_DailyQuest_Ship>& fields);

private:
    /// He comes out of the mist and says something.
    Task<> Arrive();
    void ShowShip(bool isShown);

    Ref<DrawnObject> m_object;
    Ref<Renderer> m_ship;
    Ref<BoxCollider> m_collider;
    Ref<Node> m_newQuest, m_vortexOn, m_vortexOff;
    Ref<Component_NGUI_DailyQuest_Progress> m_progress;
    bool m_isShown = false, m_isFirstFrame = true;
};

/// Shows next to the boat what Zozi needs, and how much of it the player has given.
class Component_NGUI_DailyQuest_Progress : public Component {
public:
    float VerticalOffset = 1.5f;  // above the boat, in board units

    void Update() override;
    void Give();
    void Open();
    static void Describe(Fields<Component_NGUI_DailyQuest_Progress>& fields);

private:
    Ref<UiSprite> m_icon;
    Ref<Node> m_check, m_giveButton;
    Ref<UiLabel> m_label, m_pip;
    Ref<UiProgressBar> m_fill;
};
