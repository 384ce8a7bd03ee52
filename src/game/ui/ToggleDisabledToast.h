#pragma once
#include <string>
#include <vector>

#include "data/TableNames.h"
#include "engine/ui/UiTouchBox.h"

/// If the toggle or button beside it is disabled, tapping it explains why.
class ToggleDisabledToast : public Component, public IUiTouchable {
public:
    std::string ToastString;               // used unless the template names a term
    std::vector<std::string> ToastParams;  // values for its placeholders
    bool Localizated = false;              // it is already translated
    Callback<void()> Instead;              // called instead of showing a toast

    void OnUiPress(bool isDown) override;
    void OnUiClick() override;
    static void Describe(Fields<ToggleDisabledToast>& fields);

private:
    TermName m_term;
    bool m_wasDisabled = false;  // when the touch began: a purchase may disable the button in between
};
