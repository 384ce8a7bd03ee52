#pragma once
#include "engine/core/Bindings.h"
#include "engine/core/Event.h"
#include "engine/ui/UiSprite.h"
#include "engine/ui/UiTouchBox.h"

/// A widget to press. Its handlers run in order: first the template's, then those added by code. While
/// pressed it moves and darkens, until a drag makes a click impossible.
class UiButton : public Component, public IUiTouchable {
public:
    bool IsUsable() const { return m_isUsable; }
    /// An unusable button is silent, and greyed out unless it shows its state in another way; its touch box
    /// still takes the finger.
    void SetUsable(bool isUsable);
    void SetNormalColor(Color color);

    Event<> Clicked;
    Event<> PressedDown;
    /// Acts like a click, for code and scripts.
    void Click();

    void Awake() override;
    void OnDisable() override;
    void OnUiPress(bool isDown) override;
    void OnUiDragStart() override { Show(false); }
    void OnUiClick() override;
    static void Describe(Fields<UiButton>& fields);

private:
    void Show(bool isPressed);

    Ref<UiWidget> m_target;  // what changes colour; its own node's widget by default
    Ref<Node> m_moved;       // what moves when pressed; defaults to the target's node
    Vector2 m_way{0, -6};    // how far it moves when pressed
    Bindings m_onClick, m_onPress;
    std::optional<Color> m_normalColor;  // the target's own colour until one is set
    bool m_isUsable = true, m_greys = true;
    bool m_switches = false;  // the next click undoes this one, so the second of a double click is ignored
    bool m_isPressed = false;
    Vector3 m_before, m_after;  // its position before and during the press
};

/// Makes another node smaller while this one is pressed.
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
