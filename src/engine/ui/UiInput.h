#pragma once
#include "engine/core/Bindings.h"
#include "engine/core/Event.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiTouchBox.h"

/// A text field. The only part of the interface that can have the keyboard.
class UiInput : public Component, public IUiTouchable {
public:
    /// Includes text that is still being composed, as far as there is room, as the player sees it there.
    std::string Value() const;
    /// Reports a change.
    void SetValue(std::string_view value);
    int Limit() const { return m_limit; }
    /// Only for typing: a longer value set by code isn't cut.
    void SetLimit(int limit) { m_limit = limit; }
    bool HasFocus() const;
    void SetFocus(bool focus);

    Event<> Changed;
    Event<> Submitted;  // the Enter key was pressed

    void Awake() override;
    void OnEnable() override { m_awaitsFocus = m_comesFirst; }
    void Update() override;
    void OnDisable() override { SetFocus(false); }
    void OnUiPress(bool isDown) override;
    bool TakesDrags() const override { return true; }
    static void Describe(Fields<UiInput>& fields);

    /// The text field at that node gets the keyboard, and others lose it, but not to a button.
    static void FocusAt(Ref<Node> node);

private:
    void MarkAll();
    std::string_view Fitting(std::string_view text) const;
    std::string With(std::string_view text) const;
    std::string Accepted(std::string_view text) const;
    std::string Composed() const;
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
    std::string m_value, m_default;  // the default is shown while the field is empty
    std::optional<Color> m_color;    // the label's own
    Color m_defaultColor = Color::FromBytes(140, 122, 85);
    int m_limit = 0;             // characters; 0 for no limit
    bool m_countsWidth = false;  // for the limit, a Chinese character counts as two and an emoji as four
    bool m_needsGlyphs = false;  // for texts that the game shows again: refuses letters that no font has
    int m_place = 0;             // the caret's position in bytes
    bool m_isMarked = false;     // the whole value is selected, to be replaced by the next text
    bool m_marksAll = false;     // selects all when the player enters the field
    bool m_isEntered = false;    // entered, but nothing typed yet: the next press selects all
    bool m_comesFirst = false;   // has the keyboard from the start, and keeps it after its text was sent
    bool m_awaitsFocus = false;
    Rect m_seenAt;  // in pixels, while it waits for the keyboard
    Bindings m_onChange, m_onSubmit;
};
