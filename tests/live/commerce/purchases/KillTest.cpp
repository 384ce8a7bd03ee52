// A player who buys, while the game and the server are killed at random moments. Each child process of this
// test runs the whole game on the world map, starting with what the last one left behind. The parent kills
// it, the server, or both. Everything paid for, by the server's records, must be there once.
#include "account/AuthMgr.h"
#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/event/EventShopMgr.h"
#include "commerce/gold/GoldShopDefinition.h"
#include "commerce/offers/GiftPacks.h"
#include "engine/files/Preferences.h"
#include "engine/platform/NativeDialog.h"
#include "engine/platform/NativeSdk.h"
#include "events/live/ZoEventManager.h"
#include "loot/Currencies.h"
#include "save/engine/SaveLoad.h"
#include "save/records/ShopRecords.h"
#include "server/client/Fen_Server.h"
#include "server/client/Outcome.h"
#include "tests/KilledGame.h"

namespace {
constexpr const char* k_purse = "Gold_6_A";  // 5 gems, here with a chest
constexpr int k_gems = 5;
constexpr const char* k_bundle = "timelimit_offer_1";  // has a "Chest_3"
constexpr const char* k_gift = "ItemLimit_Parcel_1";   // waits for the camp
constexpr const char* k_giftPrice = "timelimit_offer_2";
constexpr const char* k_offer = "event_offer";  // has a "Chest_3", too
constexpr int k_points = 1'000'000;             // for eggs in the event's shop

/// How often the player has paid for a product.
int PaidFor(const std::string& product, const std::string& folder = KilledProcess::Folder()) {
    localserver::Database book = KilledGame::Book(folder);
    localserver::Rows count = book.Query("SELECT count(*) FROM purchases WHERE product = ?", product);
    return count.Next() ? int(count.Int(0)) : -1;
}

const ZoEventDefinition& Event() {
    return *ZoEventManager::S().eventDefinition;
}
/// A product of its shop without a limit.
const GoldShopDefinition& Egg() {
    for (const Ptr<GoldShopDefinition>& row : GoldShopDefinition::EventDefinitions())
        if (row->LevelName == Event().GetLevelId() && row->LimitNumber == 0) return *row;
    KilledProcess::Fail("the event's shop has no egg");
}

/// The game as the last kill left it, signed in to the server.
void Begin() {
    Fen_Server& server = KilledGame::Begin();
    Await(AuthMgr::Instance().GetGameAccount().LoginWithThirdPlat(KilledGame::k_player, "Halyard"));
    if (PlayedGame::Play() != GameStateID::WorldMap) KilledProcess::Fail("the game doesn't begin");
    Ptr<PremiumCurrencyPackDefinition> purse = PremiumCurrencyPackDefinition::Find(k_purse);
    purse->CoolDown = 0;
    purse->FirstDouble = false;
    purse->BundleItems = {{"Chest_1", BundleItemType::IN_GAME_ITEM, 1}};
    ZoEventManager::LoadEvent();
    for (int frame = 0; !ZoEventManager::IsEventLoaded(); ++frame) {
        if (frame > 20'000) KilledProcess::Fail("there are no events");
        RunFrame();
    }
    ZoEventManager::OnEnterEvent(ZoEventManager::S().events[0]->GetLevelId());
    Await(server.AddEventCurrency(k_points, Event().GetLevelId(), Event().GetID(), Event().StartTimeStamp(),
                                  "gift"));
}

/// Plays until neither the device's store nor the event's has any open orders.
void Settle() {
    auto isOpen = [] {
        return Preferences::GetText("SdkOwnedPurchases", "[]") != "[]" ||
               !Await(Fen_Server::GetInstance().RevertEventShopOrder())->IsEmpty();
    };
    for (int frame = 0; frame < 100 || isOpen(); ++frame) {
        if (frame > 20'000)
            KilledProcess::Fail("a payment stays open: " +
                                Preferences::GetText("SdkOwnedPurchases", "an event's order"));
        if (frame % 300 == 299) Billing::ObtainOwnedPurchases();
        RunFrame();
    }
}

void Expect(const char* what, int paid, int there) {
    if (paid != there)
        KilledProcess::Fail(std::to_string(paid) + " payments brought " + std::to_string(there) + " " + what);
}

void Check(const std::string& folder) {
    int purses = PaidFor(k_purse), gems = Currencies::GetCurrencyAmount(CurrencyID::Premium);
    std::string atStart = folder + "/gems";
    if (purses == 0) Files::Replace(atStart, std::to_string(gems));
    Expect("gems", purses * k_gems, gems - std::stoi(Files::Read(atStart)));
    auto waiting = SaveLoad::LoadBringHomeData().m_drawnObjectsData;
    auto count = [&](const char* name) {
        return int(std::ranges::count(waiting, name, &SaveData_DrawnObject::m_prefabName));
    };
    Expect("chests", purses, count("Chest_1"));
    Expect("bundles", PaidFor(k_bundle) + PaidFor(k_offer), count("Chest_3"));
    int spent = k_points - Await(Fen_Server::GetInstance().QueryEventCurrencyFromServer(
                                     Event().GetLevelId(), Event().GetID(), Event().StartTimeStamp()))
                               .answer->Amount;
    int eggs = 0;
    for (const SaveData_BringEvent& event : SaveLoad::LoadBringHomeData().m_drawnObjectsEvent)
        eggs += int(std::ranges::count(event.m_drawnObjectsData, std::string(Egg().Prefabs),
                                       &SaveData_DrawnObject::m_prefabName));
    Expect("eggs", spent / Egg().Cost, eggs);
    SaveData_Shop shop;
    GiftPackMgr::SavePart(shop);
    Expect("gifts", PaidFor(k_giftPrice), int(shop.m_waitDeliverGifts.size()));
}

void Buy(unsigned seed) {
    std::mt19937 random(seed);
    ZoEventManager::PrepareBuyEventOffer();
    ZoSaveLoad::SavePlayerData();
    for (;;) {
        constexpr const char* goods[] = {k_purse, k_bundle, k_gift, k_offer};
        if (random() % 8 == 0) Billing::TryMakePurchase(goods[random() % std::size(goods)]);
        if (random() % 30 == 0) EventShopMgr::Purchase(Egg().CindleID, false).Forget();
        if (random() % 100 == 0) Billing::ObtainOwnedPurchases();
        if (!NativeDialog::Shown().empty() && random() % 4 == 0) NativeDialog::Answer(random() % 5 != 0);
        if (random() % 50 == 0) {
            constexpr const char* ways[] = {"on", "late", "twice", "lost", "failure"};
            NativeSdk::Switch("store", ways[random() % std::size(ways)]);
        }
        KilledGame::PlayFrame();
    }
}
}  // namespace

/// Run by the next test, in a separate process.
TEST(KilledBuyer, DISABLED_Buys) {
    Begin();
    Settle();
    Check(KilledProcess::Folder());
    Buy(KilledProcess::Seed());
}

TEST(KilledBuyer, GetsEachPurchaseExactlyOnce) {
    int kills = KilledGame::PlayAndKill("KilledBuyer.DISABLED_Buys", 200, true);
    std::cout << kills << " kills, payments:";
    for (const char* product : {k_purse, k_bundle, k_giftPrice, k_offer}) {
        int paid = PaidFor(product, KilledGame::Folder());
        std::cout << " " << paid;
        EXPECT_GT(paid, 0) << product;
    }
    std::cout << std::endl;
}
