#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"

class UiWidget;

/// Keeps the camera in place until the player releases it.
class Component_NGUI_Button_ScrollLock : public Component {
public:
    /// Players who have been told about it start each level with a free view.
    void Init_LevelLoaded();
    void SetScrollLockState(bool isLocked);
    void Event_ButtonPressed();
    static void Describe(Fields<Component_NGUI_Button_ScrollLock>& fields);

private:
    void FollowFreeView(bool isOn);
    /// For players who try to drag the view; once per visit.
    void TellThatItStays();

    Ref<Node> m_check;
    bool m_hasTold = false;
};

/// Hides the fog over the camp, to show what the player has built.
class Component_NGUI_HiddenHomeUI : public Component {
public:
    void OnEnable() override;
    void Event_ButtonPressed();
    static void Describe(Fields<Component_NGUI_HiddenHomeUI>& fields);

private:
    Ref<Node> m_check;
};

/// While it is on, the finger only moves the view, and nothing on the board.
class ComponentNGUIButtonCameraFreeView : public Component {
public:
    void Init_LevelLoaded();
    void Event_ButtonPressed();
    static void Describe(Fields<ComponentNGUIButtonCameraFreeView>& fields);

private:
    Task<> TryEnableFreeView();
    void SetScrollLockState(bool isOn);

    Ref<Node> m_check;
    bool _cameraFreeView = false;
};

/// Wins a level that the player has long mastered, for watching a film.
class CompleteLevelQuicklyButton : public Component {
public:
    void Init_LevelLoaded();
    void CompleteLevelQuickly();
    static void Describe(Fields<CompleteLevelQuicklyButton>& fields);

private:
    Ref<UiWidget> m_icon;
};
