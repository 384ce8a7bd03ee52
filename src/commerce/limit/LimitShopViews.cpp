#include "commerce/limit/LimitShopViews.h"

#include "commerce/limit/LimitShopMgr.h"
#include "engine/ui/Ui.h"
#include "text/TimeSpans.h"

void Component_LimitShopLabel::Describe(Fields<Component_LimitShopLabel>& fields) {
    fields.Require("m_time", &Component_LimitShopLabel::m_time);
}

void Component_LimitShopLabel::Start() {
    LimitShopMgr& shop = LimitShopMgr::Instance();
    shop.Start.Subscribe({this, [this](bool isOpen) { Show(GetNode(), isOpen); }});
    shop.CoolDown.Subscribe(
        {this, [this](int64_t seconds) { SetText(m_time, TimeSpans::Format(double(seconds))); }});
}
