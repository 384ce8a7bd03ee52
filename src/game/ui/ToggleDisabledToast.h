#pragma once
#include <string>
#include <vector>

#include "data/TableNames.h"
#include "engine/ui/UiTouchBox.h"

/// Tells who taps the toggle or button beside it, while that is disabled, why he can't have it.
class ToggleDisabledToast : public Component, public IUiTouchable {
public:
    std::string ToastString;               // unless the template names a term
    std::vector<std::string> ToastParams;  // what its placeholders show
    bool Localizated = false;              // it stands as it is
    Callback<void()> Instead;              // does more than a toast

    void OnUiPress(bool isDown) override;
    void OnUiClick() override;
    static void Describe(Fields<ToggleDisabledToast>& fields);

private:
    TermName m_term;
    bool m_wasDisabled = false;  // when the finger came: what it buys may disable the button
};
