#include "popups/ToastMgr.h"

#include <algorithm>

#include "core/app/SROptions.h"
#include "core/game/PlayCalls.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Screen.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiAfterimage.h"
#include "engine/ui/UiPanel.h"
#include "engine/ui/UiSprite.h"

namespace {
constexpr float k_leastWidth = 400;  // if narrower, the paper's pattern disappears

struct Current {
    Ref<ToastMgr> manager;
    float header = 0;
};
}  // namespace

void PoolItem::Describe(Fields<PoolItem>& fields) {
    fields.Require<&PoolItem::text>()
        .Require("back", &PoolItem::m_back)
        .Require("animator", &PoolItem::m_animator);
    fields.Add<&PoolItem::textMaxWidth>();
    fields.Handler<&PoolItem::onAnimationComplete>();
}

void PoolItem::Toast(std::string_view message, float room) {
    GetNode()->SetActive(true);
    text->SetOverflow(TextOverflow::Resize);
    text->SetText(message);
    room = std::min(room, textMaxWidth);
    if (text->Size().x > room) {
        text->SetSize({room, 0});
        text->SetOverflow(TextOverflow::Wrap);
    }
    m_back->SetSize({std::max(text->Size().x + 120, k_leastWidth), text->Size().y + 30});
    // Additional lines grow downwards, away from the tags.
    constexpr float k_oneLine = 80;
    Vector3 middle(0, std::min(k_oneLine - Height(), 0.f) / 2, 0);
    text->GetNode()->SetLocalPosition(middle);
    m_back->GetNode()->SetLocalPosition(middle);
    m_animator->Play("TestToast");
    m_shownAt = Time::SeenClock();
}
bool PoolItem::IsOld() const {
    constexpr double k_secondsToRead = 0.8;
    return Time::SeenClock() - m_shownAt >= k_secondsToRead;
}

void PoolItem::onAnimationComplete() {
    GetNode()->SetActive(false);
    CompleteEvent(this);
}
void PoolItem::Leave() {
    UiAfterimage::Leave(GetNode());
    onAnimationComplete();
}

void ToastMgr::Describe(Fields<ToastMgr>& fields) {
    fields.Require("ToastRes", &ToastMgr::m_itemTemplate).Require<&ToastMgr::Container>();
    fields.Add("_initSize", &ToastMgr::m_initSize);
}

void ToastMgr::Awake() {
    if (Static<Current>().manager) return Destroy(GetNode());
    Static<Current>().manager = this;
    GetNode()->KeepAcrossScenes();
    for (int i = 0; i < m_initSize; ++i) {
        Ref<PoolItem> item = MakeItem();
        if (!item) break;
        m_idle.Add(item);
    }
    WatchScreen().Forget();
}

Task<> ToastMgr::WatchScreen() {
    auto size = [] { return std::pair(Screen::Width(), Screen::Height()); };
    for (auto seen = size();;) {
        co_await DelayUnscaled(1, GetDestroyToken());
        auto now = size();
        if (std::exchange(seen, now) != now) DimensionsChanged();
    }
}

Ref<ToastMgr> ToastMgr::Instance() {
    if (!Static<Current>().manager) LogError("toastmagr没有添加到场景上");
    return Static<Current>().manager;
}

Ref<PoolItem> ToastMgr::MakeItem() {
    Ref<Node> node = m_itemTemplate ? m_itemTemplate->CreateInactive(Container) : nullptr;
    Ref<PoolItem> item = node ? node->GetComponent<PoolItem>() : nullptr;
    if (!item) {
        LogError("加载Toast资源错误:" + (m_itemTemplate ? m_itemTemplate->Name() : std::string()));
        return nullptr;
    }
    node->SetLayerInTree(Container->Layer());
    item->CompleteEvent.Add({this, &ToastMgr::Release});
    return item;
}

void ToastMgr::Release(Ref<PoolItem> item) {
    m_idle.Add(item);
}

void ToastMgr::Toast(std::string_view text) {
    Ref<ToastMgr> manager = Instance();
    if (!manager) return;
    manager->MakeRoomFor(text);
    Ref<PoolItem> item;
    if (manager->m_idle.IsEmpty()) {
        item = manager->MakeItem();
        if (!item) return;  // the game goes on without it
    } else {
        item = manager->m_idle.Last();
        manager->m_idle.RemoveAt(manager->m_idle.Count() - 1);
    }
    item->GetNode()->SetLocalPosition({0, -manager->FreePlace()});
    constexpr float k_margins = 200;
    item->Toast(text, UiRoot::Area().width - manager->m_panel - k_margins);
}

void ToastMgr::MakeRoomFor(std::string_view text) {
    for (const Ref<PoolItem>& shown : Container->GetComponentsInChildren<PoolItem>())
        if (shown->IsOld() || shown->Says(text)) shown->Leave();
}
void ToastMgr::Dismiss() {
    if (Ref<ToastMgr> manager = Static<Current>().manager)
        for (const Ref<PoolItem>& shown : manager->Container->GetComponentsInChildren<PoolItem>())
            shown->Leave();
}

float ToastMgr::FreePlace() const {
    constexpr float k_banner = 359;  // measured down from the first toast's place
    float height = PlayCalls::Get().IsBannerShown() ? k_banner : Static<Current>().header;
    for (const Ref<PoolItem>& shown : Container->GetComponentsInChildren<PoolItem>())
        height = std::max(height, shown->Height() - shown->GetNode()->LocalPosition().y);
    return height;
}

void ToastMgr::ToastDebug(std::string_view text) {
    if (SROptions::S().DevelopedMode) Toast(text);
}

void ToastMgr::StayLeftOf(float panel) {
    Ref<ToastMgr> manager = Static<Current>().manager;
    if (!manager || std::exchange(manager->m_panel, panel) == panel) return;
    Vector3 place = manager->Container->LocalPosition();
    manager->Container->SetLocalPosition({-panel / 2, place.y, place.z});
}

void ToastMgr::StayBelow(float header) {
    Static<Current>().header = header;
}

void ToastMgr::SetNotchUI(bool enabled) {
    if (std::exchange(m_notched, enabled) != enabled) DimensionsChanged();
}
