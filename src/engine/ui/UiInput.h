#pragma once
#include "engine/core/Bindings.h"
#include "engine/core/Event.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiTouchBox.h"

/// A text that the player types. The only thing of the interface that can have the keyboard.
class UiInput : public Component, public IUiTouchable {
public:
    /// With what is still being composed, as far as there is room: the player sees it there.
    std::string Value() const;
    /// Tells of a change.
    void SetValue(std::string_view value);
    int Limit() const { return m_limit; }
    /// For what is typed: a longer value that was set stays whole.
    void SetLimit(int limit) { m_limit = limit; }
    bool HasFocus() const;
    void SetFocus(bool focus);

    Event<> Changed;
    Event<> Submitted;  // the Enter key

    void Awake() override;
    void OnEnable() override { m_awaitsFocus = m_comesFirst; }
    void Update() override;
    void OnDisable() override { SetFocus(false); }
    void OnUiPress(bool isDown) override;
    bool TakesDrags() const override { return true; }
    static void Describe(Fields<UiInput>& fields);

    /// The input field at the node gets the keyboard, any other loses it, but not to a button.
    static void FocusAt(Ref<Node> node);

private:
    void MarkAll();
    std::string_view Fitting(std::string_view text) const;
    std::string With(std::string_view text) const;
    std::string_view Composed() const;
    void Type(std::string_view text);
    void Press(const std::string& key, bool withCtrl);
    void TakeFirstFocus();
    bool IsInReach() const;
    bool IsReturnMeantForIt() const;
    void Submit();
    void Show();
    void PutCaret(int byte);

    Ref<UiLabel> m_label;
    Ref<UiWidget> m_caret, m_mark;
    std::string m_value, m_default;  // the default is shown while nothing is typed
    std::optional<Color> m_color;    // the label's own
    Color m_defaultColor = Color::FromBytes(140, 122, 85);
    int m_limit = 0;             // characters; 0 is any number
    bool m_countsWidth = false;  // to the limit, a Chinese character is two and an emoji four
    int m_place = 0;             // the caret's byte
    bool m_isMarked = false;     // the whole value, which the next text replaces
    bool m_marksAll = false;     // when the player comes to it
    bool m_isEntered = false;    // and nothing was typed: the next press marks all
    bool m_comesFirst = false;   // it has the keyboard from the start, also once its text was sent
    bool m_awaitsFocus = false;
    Rect m_seenAt;  // in pixels, while it does
    Bindings m_onChange, m_onSubmit;
};
