#include "events/screens/Modal_EventEntry.h"

#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "events/live/ZoEventManager.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"

namespace Texts = ScriptLocalization::Script;

void Modal_EventEntry::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    const Shared<ZoEventDefinition>& event = ZoEventManager::S().ClickedEventDefinition;
    if (!event) return CloseButtonPressed();
    SetText(TitleLabel, Format(Texts::Event_Title(), event->EventName()));
    SetText(EventDescription, Format(Texts::ComingSoon(), event->EventName()));
    SetText(EntryRequirementLabel,
            Format(Texts::Pre_Event_Popup_Requirements(), event->zoEventCustomData().dragonPowerThreshold));
    Show(MinVersion, !ZoEventManager::isLevelEventInvalid(event->GetMinGameCode()));
    SetText(MinVersion, Format(Texts::EventMinVersion(), event->GetMinVersion()));
    if (TeaserImage) TeaserImage->SetTexture(event->teaserTexture);
    bool isComing = event->GetEventState() == EventState::Countdown;
    Show(TimeContainer, isComing);
    Update();
    SetText(ButtonLabel, isComing ? Texts::Button_Okay() : Texts::Level_Play());
}

void Modal_EventEntry::Update() {
    if (const Shared<ZoEventDefinition>& event = ZoEventManager::S().ClickedEventDefinition)
        SetText(TimeLabel, TimeSpans::Format(double(event->GetTimeUntilEventStarts())));
}

void Modal_EventEntry::Describe(Fields<Modal_EventEntry>& fields) {
    using T = Modal_EventEntry;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::TitleLabel>().Require<&T::ButtonLabel>();
    fields.Add<&T::TimeLabel>().Add<&T::TimeContainer>();
    fields.Add<&T::EventDescription>().Add<&T::TeaserImage>();
    fields.Add<&T::EntryRequirementLabel>().Add<&T::MinVersion>();
}
