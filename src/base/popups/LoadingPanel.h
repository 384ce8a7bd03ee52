#pragma once
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"

/// Tells players that they must wait, and for what.
class LoadingPanel : public Component {
public:
    void ShowText(std::string_view text) {
        SetText(Label_Loading, text);
        Show(GetNode(), true);
    }
    void Hide() { Show(GetNode(), false); }

    static void Describe(Fields<LoadingPanel>& fields) { fields.Require<&LoadingPanel::Label_Loading>(); }

private:
    Ref<UiLabel> Label_Loading;
};
