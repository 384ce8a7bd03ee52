// A player who buys, and a game and a server that are killed at random moments. Each child of this test is
// the whole game on the world map; it begins with what the last one left behind. The parent kills it, the
// server, or both. What was paid for, by the server's own book, must be there once.
#include <signal.h>
#include <spawn.h>
#include <sqlite3.h>
#include <sys/wait.h>

#include <fstream>
#include <iostream>
#include <random>
#include <thread>

#include "account/AuthMgr.h"
#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/event/EventShopMgr.h"
#include "commerce/gold/GoldShopDefinition.h"
#include "commerce/offers/GiftPacks.h"
#include "core/services/ServiceLocator.h"
#include "engine/files/Preferences.h"
#include "engine/platform/NativeDialog.h"
#include "engine/platform/NativeSdk.h"
#include "events/live/ZoEventManager.h"
#include "foundation/TimerService.h"
#include "loot/Currencies.h"
#include "save/engine/SaveLoad.h"
#include "save/records/ShopRecords.h"
#include "save/store/PersistencyService.h"
#include "server/client/Fen_Server.h"
#include "server/client/Outcome.h"
#include "server/client/RequestManager.h"
#include "tests/KilledProcess.h"
#include "tests/localserver/ServerProcess.h"
#include "tests/save/PlayedGame.h"

namespace {
constexpr const char* k_purse = "Gold_6_A";  // 5 gems, and here a chest
constexpr int k_gems = 5;
constexpr const char* k_bundle = "timelimit_offer_1";  // has a "Chest_3"
constexpr const char* k_gift = "ItemLimit_Parcel_1";   // waits for the camp
constexpr const char* k_giftPrice = "timelimit_offer_2";
constexpr const char* k_offer = "event_offer";  // has a "Chest_3", too
constexpr int k_points = 1'000'000;             // for eggs of the event's shop

/// How often the player has paid for a product.
int PaidAt(const std::string& serverData, const std::string& product) {
    sqlite3* database = nullptr;
    sqlite3_stmt* query = nullptr;
    sqlite3_open_v2((serverData + "/server.db").c_str(), &database, SQLITE_OPEN_READWRITE, nullptr);
    sqlite3_busy_timeout(database, 5000);
    int count = -1;
    if (sqlite3_prepare_v2(database, "SELECT count(*) FROM purchases WHERE product = ?", -1, &query,
                           nullptr) == SQLITE_OK &&
        sqlite3_bind_text(query, 1, product.c_str(), -1, SQLITE_STATIC) == SQLITE_OK &&
        sqlite3_step(query) == SQLITE_ROW)
        count = sqlite3_column_int(query, 0);
    sqlite3_finalize(query);
    sqlite3_close(database);
    return count;
}

[[noreturn]] void Fail(const std::string& why) {
    std::cerr << why << std::endl;
    _exit(2);
}

const ZoEventDefinition& Event() {
    return *ZoEventManager::S().eventDefinition;
}
/// What its shop sells without a limit.
const GoldShopDefinition& Egg() {
    for (const Ptr<GoldShopDefinition>& row : GoldShopDefinition::EventDefinitions())
        if (row->LevelName == Event().GetLevelId() && row->LimitNumber == 0) return *row;
    Fail("the event's shop has no egg");
}

/// The game as the last kill left it, at the server.
void Begin(const std::string& folder, const std::string& server) {
    Places::SetData(folder + "/player");
    Places::SetPackage("build/package");
    StartStore();
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    Fen_Server& client = Fen_Server::GetInstance();
    RequestManager::Instance().Host = server;
    Await(AuthMgr::Instance().GetGameAccount().LoginWithThirdPlat(
        R"({"plat":"local","token":"a","openid":"me"})", "Halyard"));
    if (PlayedGame::Play() != GameStateID::WorldMap) Fail("the game doesn't begin");
    Ptr<PremiumCurrencyPackDefinition> purse = PremiumCurrencyPackDefinition::Find(k_purse);
    purse->CoolDown = 0;
    purse->BundleItems = {{"Chest_1", BundleItemType::IN_GAME_ITEM, 1}};
    ZoEventManager::LoadEvent();
    for (int frame = 0; !ZoEventManager::IsEventLoaded(); ++frame) {
        if (frame > 20'000) Fail("there are no events");
        RunFrame();
    }
    ZoEventManager::OnEnterEvent(ZoEventManager::S().events[0]->GetLevelId());
    Await(client.AddEventCurrency(k_points, Event().GetLevelId(), Event().GetID(), Event().StartTimeStamp(),
                                  "gift"));
}

/// Plays until neither the device's store nor the event's has anything open any more.
void Settle() {
    auto isOpen = [] {
        return Preferences::GetText("SdkOwnedPurchases", "[]") != "[]" ||
               !Await(Fen_Server::GetInstance().RevertEventShopOrder())->IsEmpty();
    };
    for (int frame = 0; frame < 100 || isOpen(); ++frame) {
        if (frame > 20'000)
            Fail("a payment stays open: " + Preferences::GetText("SdkOwnedPurchases", "an event's order"));
        if (frame % 300 == 299) Billing::ObtainOwnedPurchases();
        RunFrame();
    }
}

void Expect(const char* what, int paid, int there) {
    if (paid != there) Fail(std::to_string(paid) + " payments brought " + std::to_string(there) + " " + what);
}

void Check(const std::string& folder) {
    int purses = PaidAt(folder + "/server", k_purse),
        gems = Currencies::GetCurrencyAmount(CurrencyID::Premium);
    std::string atStart = folder + "/gems";
    if (purses == 0) Files::Replace(atStart, std::to_string(gems));
    Expect("gems", purses * k_gems, gems - std::stoi(Files::Read(atStart)));
    auto waiting = SaveLoad::LoadBringHomeData().m_drawnObjectsData;
    auto count = [&](const char* name) {
        return int(std::ranges::count(waiting, name, &SaveData_DrawnObject::m_prefabName));
    };
    Expect("chests", purses, count("Chest_1"));
    Expect("bundles", PaidAt(folder + "/server", k_bundle) + PaidAt(folder + "/server", k_offer),
           count("Chest_3"));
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
    Expect("gifts", PaidAt(folder + "/server", k_giftPrice), int(shop.m_waitDeliverGifts.size()));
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
        RunFrame();
    }
}

std::string Setting(const char* name) {
    return getenv(name) ? getenv(name) : "";
}
}  // namespace

/// Played by the next test, in a process of its own.
TEST(KilledBuyer, DISABLED_Buys) {
    std::string folder = Setting("HALLOWFEN_KILL_FOLDER"), seed = Setting("HALLOWFEN_KILL_SEED");
    Begin(folder, Setting("HALLOWFEN_KILL_SERVER"));
    Settle();
    Check(folder);
    std::ofstream(folder + "/notes", std::ios::app) << "buys" << std::endl;
    if (seed.empty()) _exit(0);
    Buy(unsigned(std::stoul(seed)));
}

/// HALLOWFEN_KILLS=500 plays longer.
TEST(KilledBuyer, GetsWhatHePaidForOnce) {
    int kills = getenv("HALLOWFEN_KILLS") ? atoi(getenv("HALLOWFEN_KILLS")) : 30;
    std::string folder = Files::Join(Places::Data(), "killed");
    Files::MakeFolder(folder + "/player");
    ServerProcess server(folder + "/server", "build/package");
    setenv("HALLOWFEN_KILL_FOLDER", folder.c_str(), true);
    setenv("HALLOWFEN_KILL_SERVER", server.Start().c_str(), true);
    std::mt19937 random{unsigned(kills)};
    auto sleep = [&](unsigned milliseconds) {
        std::this_thread::sleep_for(std::chrono::microseconds(random() % (milliseconds * 1000)));
    };
    auto notes = [&] { return Files::TryRead(folder + "/notes").value_or("").size(); };
    for (int i = 0; i <= kills; ++i) {
        bool isLast = i == kills;
        setenv("HALLOWFEN_KILL_SEED", isLast ? "" : std::to_string(random()).c_str(), true);
        const char* arguments[] = {"buyer", "--gtest_also_run_disabled_tests",
                                   "--gtest_filter=*DISABLED_Buys", "--gtest_brief=1", nullptr};
        size_t before = notes();
        pid_t player;
        ASSERT_EQ(
            posix_spawn(&player, "/proc/self/exe", nullptr, nullptr, const_cast<char**>(arguments), environ),
            0);
        int status = 0;
        while (notes() == before && waitpid(player, &status, WNOHANG) == 0) sleep(20);
        if (!isLast && status == 0) {
            KilledProcess::LetRun(player, random() % 1'200'000);
            if (random() % 3 == 0) server.Kill();
            if (random() % 2) sleep(50);
            kill(player, SIGKILL);
            server.Kill();
            server.Start();
        }
        if (status == 0) waitpid(player, &status, 0);
        Files::Delete(testing::TempDir() + "hallowfen-test-" + std::to_string(player));  // it couldn't
        ASSERT_TRUE(isLast ? status == 0 : WIFSIGNALED(status)) << "after " << i << " kills: " << status;
    }
    std::cout << kills << " kills, payments:";
    for (const char* product : {k_purse, k_bundle, k_giftPrice, k_offer}) {
        int paid = PaidAt(folder + "/server", product);
        std::cout << " " << paid;
        EXPECT_GT(paid, 0) << product;
    }
    std::cout << std::endl;
}
