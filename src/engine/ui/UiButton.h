#pragma once
#include "engine/core/Bindings.h"
#include "engine/core/Event.h"
#include "engine/ui/UiSprite.h"
#include "engine/ui/UiTouchBox.h"

/// A widget to press. Its handlers run in their order: first those of the template, then those of the code.
/// While it is pressed it gives way and is darker, until a drag makes sure that no click will come.
class UiButton : public Component, public IUiTouchable {
public:
    bool IsUsable() const { return m_isUsable; }
    /// One that can't be used is silent, and greyed unless its look says it in another way; its touch box
    /// still takes the finger.
    void SetUsable(bool isUsable);
    void SetNormalColor(Color color);

    Event<> Clicked;
    Event<> PressedDown;
    /// Does what a click does, for code and scripts.
    void Click();

    void Awake() override;
    void OnDisable() override;
    void OnUiPress(bool isDown) override;
    void OnUiDragStart() override { Show(false); }
    void OnUiClick() override { Click(); }
    static void Describe(Fields<UiButton>& fields);

private:
    void Show(bool isPressed);

    Ref<UiWidget> m_target;  // what changes colour; its own node's widget by default
    Ref<Node> m_moved;       // what gives way; the target's node by default
    Vector2 m_way{0, -6};    // where it lies while it is pressed
    Bindings m_onClick, m_onPress;
    std::optional<Color> m_normalColor;  // the target's own until somebody sets one
    bool m_isUsable = true, m_greys = true;
    bool m_isPressed = false;
    Vector3 m_before, m_after;  // where it lay, and lies while it is pressed
};

/// Makes another node smaller while this one is pressed, and as it was when it is let go.
class UiPressScale : public Component, public IUiTouchable {
public:
    void SetTarget(Ref<Node> target);
    void Reset();
    void OnDisable() override { Reset(); }
    void OnUiPress(bool isDown) override;
    void OnUiDragStart() override { Reset(); }
    static void Describe(Fields<UiPressScale>& fields);

private:
    Ref<Node> m_target;
    float m_scale = 0.95f;
    Vector3 m_before;
    bool m_isPressed = false;
};
