#include "ui/ToastMgr.h"

#include <algorithm>

#include "devtools/SROptions.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiSprite.h"

namespace {
struct Current {
    Ref<ToastMgr> manager;
};
}  // namespace

void PoolItem::Describe(Fields<PoolItem>& fields) {
    fields.Require("text", &PoolItem::text)
        .Require("back", &PoolItem::m_back)
        .Require("animator", &PoolItem::m_animator);
    fields.Add("textMaxWidth", &PoolItem::textMaxWidth);
    fields.Handler("onAnimationComplete", &PoolItem::onAnimationComplete);
}

void PoolItem::Toast(std::string_view message) {
    GetNode()->SetActive(true);
    text->SetOverflow(TextOverflow::Resize);
    text->SetText(message);
    if (text->Size().x > textMaxWidth) {
        text->SetSize({textMaxWidth, 0});
        text->SetOverflow(TextOverflow::Wrap);
    }
    m_back->SetSize(text->Size() + Vector2{120, 60});
    m_animator->Play("TestToast");
}

void PoolItem::onAnimationComplete() {
    GetNode()->SetActive(false);
    CompleteEvent(this);
}

void ToastMgr::Describe(Fields<ToastMgr>& fields) {
    fields.Require("ToastRes", &ToastMgr::m_itemTemplate).Require("Container", &ToastMgr::Container);
    fields.Add("_initSize", &ToastMgr::m_initSize);
}

void ToastMgr::Awake() {
    Static<Current>().manager = this;
    Container->KeepAcrossScenes();
    for (int i = 0; i < m_initSize; ++i) m_idle.Add(MakeItem());
}

Ref<ToastMgr> ToastMgr::Instance() {
    if (!Static<Current>().manager) LogError("toastmagr没有添加到场景上");
    return Static<Current>().manager;
}

Ref<PoolItem> ToastMgr::MakeItem() {
    Ref<Node> node = m_itemTemplate->CreateInactive(Container);
    node->SetLayerInTree(Container->Layer());
    Ref<PoolItem> item = node->GetComponent<PoolItem>();
    item->CompleteEvent.Add({this, &ToastMgr::Release});
    return item;
}

void ToastMgr::Release(Ref<PoolItem> item) {
    m_idle.Add(item);
}

void ToastMgr::Toast(std::string_view text) {
    Ref<ToastMgr> manager = Instance();
    if (!manager) return;
    Ref<PoolItem> item;
    if (manager->m_idle.IsEmpty()) {
        item = manager->MakeItem();
    } else {
        item = manager->m_idle.Last();
        manager->m_idle.RemoveAt(manager->m_idle.Count() - 1);
    }
    item->Toast(text);
}

void ToastMgr::ToastDebug(std::string_view text) {
    if (SROptions::S().DevelopedMode) Toast(text);
}

void ToastMgr::SetNotchUI(bool enabled) {
    if (std::exchange(m_notched, enabled) != enabled) DimensionsChanged();
}
