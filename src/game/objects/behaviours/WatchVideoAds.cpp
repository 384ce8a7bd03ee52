#include "objects/behaviours/WatchVideoAds.h"

#include <algorithm>

#include "ads/ReRir.h"
#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "core/app/Utils.h"
#include "core/game/TableValues.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/text/Localization.h"
#include "loot/LootAdsDefinition.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/TapCalls.h"
#include "objects/merge/BusyObjects.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"

void WatchVideoAds::Start() {
    m_object = GetComponent<DrawnObject>();
    if (m_object)
        m_object->busyMode.Subscribe({this, [this](bool isBusy) {
                                          if (isBusy) HideButton();
                                      }});
}
void WatchVideoAds::OnDestroy() {
    HideButton();
}

void WatchVideoAds::RenewFilms(DrawnObject& object) {
    const Ptr<MatchObjectDefinition> kind = object.OriginalDefinition;
    const int64_t tomorrow = Utils::GetNextDayStamp();
    // Never later than that, in case the clock was set back.
    object.adsRefreshTime = std::min(object.adsRefreshTime, tomorrow);
    if (!kind || kind->AdsCount < 1 || Utils::GetNowStamp() < object.adsRefreshTime) return;
    object.adsRefreshTime = tomorrow;
    object.adsLeftCount = kind->AdsCount;
}

// ---- The button ----

bool WatchVideoAds::ToggleButton() {
    RenewFilms(*m_object);  // the game may have been left open overnight
    if (!m_directUpgradeUI && m_object->adsLeftCount < 1) return false;
    if (!TapSwitchesPanels(m_object)) return true;
    if (m_directUpgradeUI) {
        HideButton();
        return true;
    }
    m_directUpgradeUI = Board::CreateInWorldUI("NGUI_InWorld_WatchVideoButton", m_object->Position2D());
    if (!m_directUpgradeUI) return false;
    float top = m_object->DrawnBounds().max.y - m_object->Y();
    m_directUpgradeUI->AddComponent<Component_NGUI_InWorld_SyncDrawnObject>()->SetDrawnObject(
        m_object, {0, top}, {this, &WatchVideoAds::OnUpgradeClicked});
    return true;
}
void WatchVideoAds::HideButton() {
    Destroy(m_directUpgradeUI);
    m_directUpgradeUI = nullptr;
}

void WatchVideoAds::OnUpgradeClicked() {
    if (m_object->IsBusy()) return DrawnObject::ShowBusy();
    HideButton();
    RenewFilms(*m_object);  // it may have stayed selected overnight
    if (m_object->adsLeftCount < 1) {
        LogInfo("当前的 广告剩余 不足" + std::to_string(m_object->adsRefreshTime));
        return ToastMgr::Toast(Localization::Get("Gold/Gifts_Tomorrow"));
    }
    const std::string& id = m_object->Definition->AdsLootID;
    Ptr<LootAdsDefinition> loot = LootAdsDefinition::Find(id);
    if (!loot) return LogError("找不到广告掉落组信息[" + id + "]");
    auto question = ModalGeneric2ButtonDefinition::Create(Localization::Get("Script/Ads_title"),
                                                          Localization::Get(loot->key),
                                                          Localization::Get("Script/Button_Okay"));
    question->ConfirmCallback = {this, [this] { Watch().Forget(); }};
    m_object->Deselect();  // so that the next tap offers it again
    PopupManager::Show(question);
}

// ---- The film ----

Task<> WatchVideoAds::Watch() {
    BusyObjects busy({m_object});
    bool isRewarded = co_await ReRir::AwaitRewardedVideo("watchVideoAds", TableValues::Get().ConnectTimeOut);
    if (!m_object) co_return LogError("物品已被销毁!");
    busy.Release();
    // The film outlasts the object's busy time, so another order may have taken it.
    if (m_object->IsBusy()) co_return LogError("无法解锁该物品!");
    if (isRewarded) Reward();
}

void WatchVideoAds::Reward() {
    Ptr<MatchObjectDefinition> kind = m_object->Definition;
    Vector2 place = m_object->Position2D();
    if (--m_object->adsLeftCount == 0 && kind->AdsAutoDie)
        m_object->TrySetToSetToDying(DeathReasonID::Tapped);
    Ptr<LootAdsDefinition> loot = LootAdsDefinition::Find(kind->AdsLootID);
    LootAdsDefinition::Drawn drawn = loot ? loot->Prob() : LootAdsDefinition::Drawn();
    if (!drawn) return LogError("该掉落组没有掉落物品" + kind->AdsLootID);
    Ref<DrawnObject> made;
    for (const auto& [name, count] : *drawn)
        for (int left = count; left > 0; --left) {
            LogInfo("获得物品->" + name);
            made = DrawnObject::CreateAtPointAndSwoopToFreeCell(name, place, CreateReason::WatchVideo);
        }
    if (Ref<CameraManager> camera = CameraManager::Instance(); camera && made)
        camera->SetFollowTarget(made, true);
}
