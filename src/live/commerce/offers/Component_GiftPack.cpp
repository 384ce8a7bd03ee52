#include "commerce/offers/Component_GiftPack.h"

#include "commerce/offers/ServerTimedOfferDefinition.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "objects/behaviours/Component_NGUI_InWorld_Adapter.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/LifeTimer.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "text/TimeSpans.h"

void Component_GiftPack::SetGiftItem(Shared<GiftItem> item) {
    giftItem = item;
    giftItem->Success.Add({this, &Component_GiftPack::Finish});
}

void Component_GiftPack::Start() {
    auto object = GetComponent<DrawnObject>();
    lifeTimer = object->AddComponent<LifeTimer>();
    if (object->Definition->ExtraTime) ShowTimeLeft();
    lifeTimer->AddOnTimeExpired({this, &Component_GiftPack::Finish});
    if (giftItem->hasPurchased) object->TrySetToSetToDying(DeathReasonID::LifeTimedOut, true);
}
void Component_GiftPack::OnDestroy() {
    if (giftItem) giftItem->Success.Remove({this, &Component_GiftPack::Finish});
}
void Component_GiftPack::Finish() {
    lifeTimer->SetToDie();
}

void Component_GiftPack::ShowTimeLeft() {
    Component_NGUI_InWorld_Adapter::Toggle(
        "NGUI_InWorld_GiftPack", GetNode(),
        {.callback = {this,
                      [this](Ref<UiProgressBar> bar, Ref<Node> panel, bool) {
                          bool isRunning = lifeTimer->IsExecuting();
                          SetValue(bar, isRunning ? lifeTimer->Value() : 0);
                          SetText(panel->GetComponentInChildren<UiLabel>(true),
                                  TimeSpans::Format(isRunning ? lifeTimer->TimeRemaining() : 0));
                      }},
         .single = false});
}

void Component_GiftPack::ShowIapPanel() {
    constexpr int k_secondsWithoutTimer = 1200;
    Ptr<const GiftPackDefinition> pack = GiftPackDefinition::Find(giftItem->GiftId);
    if (!pack) return LogError("没有找到该礼包id" + giftItem->GiftId);
    auto offer = std::make_shared<ServerBundleDefinition>(*pack);
    int seconds = lifeTimer->IsExecuting() ? int(lifeTimer->TimeRemaining()) : k_secondsWithoutTimer;
    offer->EndTime = ZoServices::Now() + seconds;
    PopupManager::Show(Make<ServerTimedOfferDefinition>(offer, giftItem));
}

void Component_GiftPack::RegisterCalls() {
    CustomCalls::Register("AddGiftPackComponent", [](Ref<DrawnObject> object, CallDetails) {
        if (object->IsOnlyARecord) return false;
        const std::string& giftId = object->Definition->GiftId;
        Shared<GiftItem> item = GiftPackMgr::GetGiftInfo(object->giftItemId);
        if (!item) item = GiftPackMgr::GetNextGiftItem(giftId);
        item->GiftId = giftId;
        object->giftItemId = item->uid;
        object->AddComponent<Component_GiftPack>()->SetGiftItem(item);
        return true;
    });
    CustomCalls::Register("CustomCall_Gift", [](Ref<DrawnObject> object, CallDetails) {
        auto gift = object->GetComponent<Component_GiftPack>();
        if (gift) gift->ShowIapPanel();
        return bool(gift);
    });
}
