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

/// Zozi's boat: there while he has an errand, else a buoy keeps its place.
class Component_DailyQuest_Ship : public Component {
public:
    void Start() override;
    void Update() override;
    void OnDestroy() override;
    static void Describe(Fields<Component_DailyQuest_Ship>& fields);

private:
    /// He comes out of the mist, and has something to say.
    Task<> Arrive();
    void ShowShip(bool isShown);

    Ref<DrawnObject> m_object;
    Ref<Renderer> m_ship;
    Ref<BoxCollider> m_collider;
    Ref<Node> m_newQuest, m_vortexOn, m_vortexOff;
    Ref<Component_NGUI_DailyQuest_Progress> m_progress;
    bool m_isShown = false, m_isFirstFrame = true;
};

/// What he asks for and how much of it he has, beside the boat.
class Component_NGUI_DailyQuest_Progress : public Component {
public:
    float VerticalOffset = 1.5f;  // from the boat, in units of the board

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
