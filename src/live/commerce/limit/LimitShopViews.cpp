#include "commerce/limit/LimitShopViews.h"

#include "commerce/gold/GoldShop.h"
#include "commerce/limit/LimitShopMgr.h"
#include "core/events/GameEvents.h"
#include "engine/ui/Ui.h"
#include "level/Level.h"
#include "level/LevelUtils.h"
#include "text/TimeSpans.h"

namespace {
void ShowWhileOpen(Component* view, const Ref<UiLabel>& time) {
    LimitShopMgr& shop = LimitShopMgr::Instance();
    shop.Start.Subscribe({view, [=](bool isOpen) { Show(view->GetNode(), isOpen); }});
    shop.CoolDown.Subscribe(
        {view, [=](int64_t seconds) { SetText(time, TimeSpans::Format(double(seconds))); }});
}
}  // namespace

void Component_LimitShopButton::Describe(Fields<Component_LimitShopButton>& fields) {
    fields.Require<&Component_LimitShopButton::m_time>();
    fields.Handler<&Component_LimitShopButton::Pressed>();
}
void Component_LimitShopButton::Awake() {
    GetNode()->SetActive(false);
    GameEventLevelEvent::Listen({this, &Component_LimitShopButton::OnLevelEvent});
}
void Component_LimitShopButton::OnLevelEvent(Ref<Level> level, EnumLevelEvent event) {
    if (event != EnumLevelEvent::Enter || std::exchange(m_isWatching, true)) return;
    if (level->IsHomeLevel() || level->Data.IsEventLevel()) ShowWhileOpen(this, m_time);
}
void Component_LimitShopButton::Pressed() {
    Component_NGUI_PremiumCurrencyMenu::TriggerLimitShop();
}

void Component_LimitShopLabel::Describe(Fields<Component_LimitShopLabel>& fields) {
    fields.Require<&Component_LimitShopLabel::m_time>();
}

void Component_LimitShopLabel::Start() {
    ShowWhileOpen(this, m_time);
}
