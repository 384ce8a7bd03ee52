#include "commerce/event/ZoTimedEventOfferManager.h"

#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "events/live/ZoEventManager.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "loot/LootBundle.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalDialogDefinition.h"
#include "save/engine/SaveLoad.h"
#include "save/store/IPersistencyService.h"
#include "server/client/RewardData.h"
#include "shop/ShopSaveManager.h"
#include "sound/AudioManager.h"

using Offer = ZoTimedEventOfferManager;
using Items = std::vector<ZoEventRewardItem>;

// ---- What it remembers ----

namespace {
std::string ShownKey(const std::string& eventName) {
    return Offer::k_shown + eventName;
}
}  // namespace

bool Offer::GetCurrentOfferShown(const std::string& eventName) {
    return ZoServices::GetDB().GetBool(ShownKey(eventName));
}
void Offer::SetCurrentOfferShown(const std::string& eventName, bool shown) {
    if (GetCurrentOfferShown(eventName) != shown)
        ZoServices::GetDB().SetBool(ShownKey(eventName), shown, true);
}
void Offer::ClearDB(const std::string& eventName) {
    ZoServices::GetDB().Remove(ShownKey(eventName));
}

Shared<ModalDialogDefinition> Offer::Due() {
    if (!ZoEventManager::IsEventPlayed()) return {};
    const ZoEventDefinition& event = *ZoEventManager::S().eventDefinition;
    const ZoEventCustomData& data = event.zoEventCustomData();
    int healed = Board::Instance()->GetHealedCellCount() - Board::Instance()->GetInitialHealedCellCount();
    if (data.offerItems.empty() || healed < data.offerNotificationThreshold || IsBought(event) ||
        GetCurrentOfferShown(event.GetEventName()))
        return {};
    return ModalDialogDefinition::Create("ModalTimedOffer");
}

std::string Offer::GetUniqueEventIdForTimedOffer(const ZoEventDefinition& event) {
    return "event_timed_offer_" + event.GetID();
}
bool Offer::IsBought(const ZoEventDefinition& event) {
    return ShopSaveManager::Has(ShopSaveManager::S().EventTimedOffersPurchased,
                                GetUniqueEventIdForTimedOffer(event));
}

// ---- What is in it ----

namespace {
/// The objects that represent coins, by value.
Map<int, ObjectName> Coins() {
    Map<int, ObjectName> coins;
    Ptr<MatchObjectDefinition> first = MatchObjectDefinition::Find("Magic_Coin_1_Root");
    if (!first || !first->ChainObj) return coins;
    for (const Ptr<MatchObjectDefinition>& coin : first->ChainObj->Chain)
        if (coin && !coins.Find(int(coin->Strength))) coins.Set(int(coin->Strength), coin->PrefabName);
    return coins;
}

/// Replaces currencies with objects, and leaves out what this build doesn't know.
Items Unpack(const ZoEventDefinition& event) {
    Items things;
    for (const ZoEventRewardItem& item : event.GetEventOfferItems()) {
        if (item.IsEventCurrency() || item.IsSoftCurrency()) {
            const auto& worths = item.IsEventCurrency() ? event.Record().CurrencyToPrefabNameDict : Coins();
            for (const std::string& name : Currencies::GetCurrencyRewards(worths, item.Amount)) {
                ZoEventRewardItem& thing = things.emplace_back(item);
                thing.PrefabName = name;
                thing.Amount = 1;
            }
        } else {
            things.push_back(item);
        }
    }
    std::erase_if(things, [](const ZoEventRewardItem& thing) {
        return !MatchObjectDefinition::Find(thing.PrefabName) || !(thing.isInCamp || thing.isInEventLevel);
    });
    return things;
}

void DropBubble(const List<std::string>& names) {
    Ref<DrawnObject> bubble = Level::CreateLootOrb(names, CreateReason::Default);
    bubble->CustomLootBundle()->IsLevelReward = true;
    bubble->SetLabel("Script/Level_OrbRewardsLable");
    Level::DropLevelLootOrb(bubble);
}
}  // namespace

bool Offer::OnPurchaseEventOffer(const ZoEventDefinition& event) {
    const Items things = Unpack(event);
    if (things.empty()) return false;
    ShopSaveManager::AddOnce(ShopSaveManager::S().EventTimedOffersPurchased,
                             GetUniqueEventIdForTimedOffer(event));
    List<std::string> here;
    auto addHere = [&](const ZoEventRewardItem& thing) {
        for (int i = 0; i < thing.Amount; ++i) here.Add(thing.PrefabName);
    };
    bool isInEvent = Game::InAnEventArea() && Game::S().CurrentLevel->ID == event.GetLevelId();
    for (const ZoEventRewardItem& thing : things) {
        if (thing.isInEventLevel && isInEvent)
            addHere(thing);
        else if (thing.isInEventLevel)
            SaveLoad::AddItemRewardToEventLevel({{thing.PrefabName, thing.Amount}}, event.GetID());
        if (thing.isInCamp && Game::InHomeCampArea())
            addHere(thing);
        else if (thing.isInCamp)
            for (int i = 0; i < thing.Amount; ++i)
                SaveLoad::AddItemToSavedBringHomeRewards(thing.PrefabName, BringHomeType::Level,
                                                         CreateReason::Default);
    }
    if (!here.IsEmpty()) DropBubble(here);
    AudioManager::Play("SFX_BuyFromShop");
    return true;
}
