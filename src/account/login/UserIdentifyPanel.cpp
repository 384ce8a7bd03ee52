#include "account/login/UserIdentifyPanel.h"

#include "ui/notices/NoticeHelper.h"

void UserIdentifyPanel::Describe(Fields<UserIdentifyPanel>& fields) {
    fields.Handler("ShowNoticeYszc", &UserIdentifyPanel::ShowNoticeYszc)
        .Handler("ShowNoticeYhxy", &UserIdentifyPanel::ShowNoticeYhxy)
        .Handler("ShowNoticeSlts", &UserIdentifyPanel::ShowNoticeSlts);
}
void UserIdentifyPanel::ShowNoticeYszc() {
    NoticeHelper::ShowYSZC("隐私政策", "yszc");
}
void UserIdentifyPanel::ShowNoticeYhxy() {
    NoticeHelper::ShowYSZC("用户协议", "yhxy");
}
void UserIdentifyPanel::ShowNoticeSlts() {
    NoticeHelper::ShowYSZC("《Hallowfen》适龄提示", "slts");
}
