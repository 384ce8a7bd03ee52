#include "rewards/Register.h"

#include "engine/core/Component.h"
#include "rewards/FixRewards.h"
#include "rewards/ReceiveReward.h"
#include "rewards/ServerRewardMgr.h"
#include "ui/notices/Announcements.h"

void RegisterRewards() {
    RegisterComponent<ReceiveReward>();
    FixRewards::Register();
    Announcements::Add(AnnouncementID::Letter, &ServerRewardMgr::TakeDue, 1);
}
