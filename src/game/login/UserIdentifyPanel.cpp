#include "login/UserIdentifyPanel.h"

#include "engine/text/Localization.h"
#include "popups/PopupManager.h"
#include "ui/notices/NoticeHelper.h"

void UserIdentifyPanel::Describe(Fields<UserIdentifyPanel>& fields) {
    fields.Handler<&UserIdentifyPanel::ShowNoticeYszc>()
        .Handler<&UserIdentifyPanel::ShowNoticeYhxy>()
        .Handler<&UserIdentifyPanel::ShowNoticeSlts>();
}
void UserIdentifyPanel::ShowNoticeYszc() {
    NoticeHelper::ShowYSZC(Localization::Get("Misc/Login_Privacy"), "yszc");
}
void UserIdentifyPanel::ShowNoticeYhxy() {
    NoticeHelper::ShowYSZC(Localization::Get("Misc/Login_Rules"), "yhxy");
}
void UserIdentifyPanel::ShowNoticeSlts() {
    NoticeHelper::ShowYSZC(Localization::Get("Misc/Login_AgesTitle"), "slts");
}

void UserIdentifyPanel::ShowRealName() {
    auto popup = ModalDialogDefinition::Create("BanHao_RealName");
    popup->CloseWithExternalTap = false;
    popup->TransientPersist = true;
    PopupManager::Show(popup, PopupAdditionMode::STACK);
}
