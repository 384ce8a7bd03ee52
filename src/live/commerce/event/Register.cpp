#include "commerce/event/Register.h"

#include "commerce/event/EventShop.h"
#include "commerce/event/EventShopMgr.h"
#include "commerce/event/ZoTimedEventOfferManager.h"
#include "core/game/SavedParts.h"
#include "events/live/ZoEventManager.h"
#include "save/records/PlayerRecord.h"
#include "save/store/PlayersNotes.h"
#include "ui/notices/Announcements.h"

void RegisterEventShop() {
    RegisterComponent<Component_NGUI_EventShop>();
    RegisterComponent<Component_EventShopScrollView>();
    RegisterComponent<GoldShopFilter>();
    Announcements::Add(AnnouncementID::EventOffer, &ZoTimedEventOfferManager::Due);
    PlayersNotes::Add(ZoTimedEventOfferManager::k_shown);
    SavedParts<SaveData_PlayerData>::AddPairs([](auto& saved, auto copy) {
        copy(saved.m_shopSaveData.m_eventOfferKey, ZoEventManager::S()._eventOfferPurchaseKey);
    });
    LoadScript::Restore(LoadScriptID::LoadWorldMap, [] { EventShopMgr::SettleOrders().Forget(); });
}
