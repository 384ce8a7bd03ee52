#pragma once
#include "engine/core/Task.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"

/// Lets players who are stuck send a report. Its button appears after a while.
class SupportPanel : public Component {
public:
    void Start() override { WaitForTrouble().Forget(); }
    void showPanel() { Show(supportPanel, true); }
    void ClosePanel() { Show(supportPanel, false); }
    void SendLogMessage();

    static void Describe(Fields<SupportPanel>& fields);

private:
    Task<> WaitForTrouble();

    Ref<UiLabel> uid;
    Ref<Node> supportBtn, supportPanel;
    Ref<UiButton> uploadBtn;
    float seconds = 15;
};
