#include "core/services/ZoServices.h"
#include "engine/platform/DeveloperPanel.h"
#include "save/store/IPersistencyService.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/Register.h"
#include "ui/notices/Modal_Hype.h"
#include "ui/notices/NoticeHelper.h"

namespace {
/// Adds the player to the chosen group, and lets them be told again.
void BeChosen() {
    if (!ZoServices::IsReady()) return;
    IPersistencyService& store = ZoServices::GetDB();
    store.SetInt(Modal_Hype::HYPE_POPUP_MAX_SHOW_COUNT, store.GetInt(Modal_Hype::HYPE_POPUP_SHOWN) + 1);
    Modal_Hype::Show({Modal_Hype::HYPE_SEGMENT});
}
}  // namespace

void AddScreenOptions() {
    DeveloperPanel::Add("测试", {{"ShowHype", "显示入选玩家公告", [] { BeChosen(); }},
                                 {"ShowTrashcanPanel", "选择出售按钮样式",
                                  [] { InLevel_UIEventHandler::ShowTrashcanPanel(); }},
                                 {"ShowNoticeURL", "显示网页公告", &NoticeHelper::ShowNotice}});
}
