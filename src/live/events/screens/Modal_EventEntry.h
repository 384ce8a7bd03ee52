#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiLabel;
class UiPicture;

/// Announces the event whose button was tapped.
class Modal_EventEntry : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    static void Describe(Fields<Modal_EventEntry>& fields);

private:
    Ref<UiLabel> TitleLabel, ButtonLabel, TimeLabel, EventDescription, EntryRequirementLabel, MinVersion;
    Ref<Node> TimeContainer;
    Ref<UiPicture> TeaserImage;
};
