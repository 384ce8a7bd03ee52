#include "events/screens/Register.h"

#include "events/screens/Component_NGUI_EventBar.h"
#include "events/screens/Component_NGUI_ModalLiveEvent.h"
#include "events/screens/EventButton.h"
#include "events/screens/EventHealCellCondition.h"
#include "events/screens/EventHud.h"
#include "events/screens/EventRewardPopups.h"
#include "events/screens/EventScreen.h"
#include "events/screens/Modal_EventEntry.h"
#include "events/screens/Modal_FinalEventMissionReward.h"
#include "ui/notices/Announcements.h"

void RegisterEventScreens() {
    Announcements::Add(AnnouncementID::EventEnded, &EventRewardPopupDefinition::Due);
    Announcements::Add(AnnouncementID::EventGoals, &HUD_EventMissionProgressBar::DueReward);
    EventScreen::Register();
    RegisterComponent<Component_NGUI_EventBar>();
    RegisterComponent<HUD_EventCountdown>();
    RegisterComponent<HUD_EventMissionProgressBar>();
    RegisterComponent<HUD_EventOfferButton>();
    RegisterComponent<EventHealCellCondition>();
    RegisterComponent<EventButton>();
    RegisterComponent<EventButtonContainer>();
    RegisterComponent<Modal_EventEntry>();
    RegisterComponent<Component_NGUI_LiveEvent_RewardDisc>();
    RegisterComponent<Component_NGUI_LiveEvent_RewardDisc_Slot>();
    RegisterComponent<RewardTrack>();
    RegisterComponent<RewardText>();
    RegisterComponent<Component_NGUI_ModalLiveEvent>();
    RegisterComponent<Component_NGUI_ModalLiveEvent_DoubleItems>();
    RegisterComponent<Component_NGUI_ModalLiveEvent_Upsell>();
    RegisterComponent<Modal_FinalEventMissionReward>();
}
