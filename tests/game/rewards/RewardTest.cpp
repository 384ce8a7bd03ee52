#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/services/ServiceLocator.h"
#include "engine/files/Resources.h"
#include "engine/templates/Template.h"
#include "engine/text/Localization.h"
#include "events/live/ZoEventManager.h"
#include "features/orders/ServerOrderMgr.h"
#include "level/ConfigMgr.h"
#include "level/Level.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "rewards/FixRewards.h"
#include "rewards/RewardActions.h"
#include "rewards/ServerRewardMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelRecords.h"
#include "save/store/PersistencyService.h"
#include "tests/base/save/SaveTesting.h"
#include "tests/base/server/client/SignedIn.h"

namespace {
std::string g_done;  // the game's calls

template <class T>
std::string Packed(const T& value) {
    ByteWriter bytes;
    WritePacked(bytes, TypeOf<T>(), &value);
    return bytes.Bytes();
}

struct Rewards : SignedIn {
    ServerRewardMgr& manager = ServerRewardMgr::Ins();
    RewardActions& actions = RewardActions::S();

    void SetUp() override {
        g_done.clear();
        for (const char* name : {"Bush_1", "Dragon_Sun_0", "Dragon_Halloween_0"})
            Files::Write(package.folder + "/" + name + ".node", "{}");
        ServiceLocator::Instance().BootService(
            ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        actions.GiveItems = [](List<RewardData> items) {
            for (const RewardData& item : items) g_done += item.id + "*" + std::to_string(item.num) + " ";
        };
        actions.UnlockUntil = [](int level, int stars) {
            g_done += "until" + std::to_string(level) + "/" + std::to_string(stars) + " ";
        };
        actions.GivePremiumLand = [](int land) { g_done += "land" + std::to_string(land) + " "; };
        LevelData level;
        level.LevelID = k_pastLevel;
        level.EventType = EventTypeID::Type1_ResourceCollection;
        AddTable("levels", TableFile::ToBytes(std::vector{std::pair(level.LevelID, Packed(level))}));
        for (const char* name : {"goals", "matchobjectspritedefs", "drawnobjectspriteconfigs"})
            AddTable(name, TableFile::ToBytes(std::vector<std::pair<std::string, std::string>>()));
        ConfigMgr::Instance()->Init();
    }
    void AddTable(const std::string& name, const std::string& bytes) {
        Files::MakeFolder(package.folder + "/lb");
        Files::Write(package.folder + "/lb/" + name + ".bytes", bytes);
    }
    void Ask() {
        manager.RequestReward();
        manager.RequestReward();  // the camp may be ready again before the answer comes
        Play();
    }
    static void Play() {
        for (int i = 0; i < 10; ++i) RunFrame();
    }
    /// The player takes the next reward and closes its message.
    void Take() {
        manager.GetNextReward();
        PopupManager::RemoveFromQueue("ModalDialogGeneric1Button");
        Play();
    }
    static constexpr const char *k_pastLevel = "Level_Event_Halloween",
                                *k_pastEvent = "Level_Event_Halloween_20201028";
    void Give(const char* id, const char* command, const char* argument = "") {
        server.GiveReward("me", id, "Hello", command, argument);
    }
};
}  // namespace

TEST_F(Rewards, AreGivenOnceAndNewestFirst) {
    StartStore();
    Files::Write(package.folder + "/Hud.node",
                 R"({"ReceiveReward": {"RewardBtn": "Take"}, "children": [{"name": "Take"}]})");
    Ref<Node> hud = FindTemplate("Hud")->Create();
    Ref<Node> button = hud->Child(0);
    Shared<Level> camp = Game::S().CurrentLevel = Make<Level>();
    camp->Data.IsAHomeArea = true;
    Play();
    EXPECT_FALSE(button->IsActiveSelf());
    Give("a", "Item", R"([{"id":"Bush_1","num":2},{"id":"Missing","num":0}])");
    Give("b", "PremiumLand7");
    Give("c", "UnlockLevel", R"({"level":12,"levelId":"x","stars":3})");
    Give("d", "premiumland");
    Ask();
    EXPECT_TRUE(button->IsActiveSelf());
    Game::S().CurrentLevel = Make<Level>();  // some are left while the player is away
    manager.RequestReward();
    EXPECT_FALSE(button->IsActiveSelf());
    Game::S().CurrentLevel = camp;
    manager.RequestReward();
    EXPECT_TRUE(button->IsActiveSelf());
    for (int i = 0; i < 4; ++i) Take();
    EXPECT_EQ(g_done, "until12/3 land7 Bush_1*2 ");
    EXPECT_FALSE(button->IsActiveSelf());
    EXPECT_FALSE(manager.HasRewards());
    Ask();
    EXPECT_FALSE(manager.HasRewards());
    EXPECT_EQ(ServerOrderMgr::S().ServerRewards.Count(), 0);  // the server knows
}

TEST_F(Rewards, OpenByThemselvesInTheCampOnly) {
    Localization::Import("Script", "Term,en\nHello,Welcome back!\n");
    server.GiveReward("me", "a", "Script/Hello", "Item", R"([{"id":"Bush_1","num":2}])");
    Shared<Level> camp = Make<Level>();
    camp->Data.IsAHomeArea = true;
    Ask();
    EXPECT_FALSE(ServerRewardMgr::TakeDue());
    Game::S().CurrentLevel = camp;
    auto message = ServerRewardMgr::TakeDue().As<ModalGeneric1ButtonDefinition>();
    ASSERT_TRUE(message);
    EXPECT_EQ(message->BodyText, "Welcome back!");
    EXPECT_EQ(message->FocalObject, "Bush_1");
    EXPECT_FALSE(manager.HasRewards());
    EXPECT_EQ(g_done, "");
    PopupManager::Show(message);
    PopupManager::RemoveFromQueue(message);  // read
    Play();
    EXPECT_EQ(g_done, "Bush_1*2 ");
}

TEST_F(Rewards, OneIsGivenOnceEvenIfTheCampOpensBehindItsMessage) {
    Give("a", "PremiumLand");
    Ask();
    manager.GetNextReward();
    Ask();  // the server still lists it
    PopupManager::RemoveFromQueue("ModalDialogGeneric1Button");
    Play();
    Take();
    EXPECT_EQ(g_done, "land1 ");
}

TEST_F(Rewards, TheServerIsNotifiedUntilItConfirms) {
    StartStore();
    Wait(ZoSyncManager::Instance()->LoadGameState());
    Give("a", "PremiumLand");
    Ask();
    server.AddFault({.route = "/api/pb.CLPendingDone", .drop = true});
    Take();
    EXPECT_EQ(g_done, "land1 ");
    ASSERT_TRUE(Await(ZoSyncManager::Instance()->FlushAsync()));

    // The game ends and starts again.
    ServerOrderMgr::S().ServerRewards.Clear();
    ServerOrderMgr::Load();
    server.EndFaults();
    Ask();
    EXPECT_FALSE(manager.HasRewards());
    EXPECT_EQ(ServerOrderMgr::S().ServerRewards.Count(), 1);
    Ask();
    EXPECT_EQ(ServerOrderMgr::S().ServerRewards.Count(), 0);
    EXPECT_EQ(g_done, "land1 ");
}

TEST_F(Rewards, FailedOnesComeBackUnlessTheyCanNeverWork) {
    LogCapture log;
    Give("a", "Item", "[broken");
    Give("b", "ResetLevel", R"({"levelId":"x"})");  // this action has no handler
    Give("c", "SetLevelStar", "[broken");
    Give("d", "Item", R"([{"id":"Bush_1","num":2},{"id":"OfANewerGame","num":1}])");
    actions.GiveEventItems = [](List<RewardData>, std::string) { g_done += "event "; };
    Give("e", "EventItemReward", R"({"rewards":[{"id":"OfANewerGame","num":1}],"eventId":"x"})");
    Ask();
    for (int i = 0; i < 5; ++i) Take();
    Ask();
    int left = 0;
    for (; manager.HasRewards(); Take()) ++left;
    EXPECT_EQ(left, 4);
    EXPECT_EQ(g_done, "");
}

TEST_F(Rewards, OrdersAndRewardsAreSavedTogether) {
    StartStore();
    ServerOrderMgr::S().QuickEggOrders.Add("o", {.OrderId = "o",
                                                 .OrderType = "MP_ORB",
                                                 .EggCnt = -2,
                                                 .OrderStatus = 1,
                                                 .Stamp = 5'000'000'000,
                                                 .FeatureId = 65535});
    ServerOrderMgr::S().ServerRewards.Add("Server_Reward_a");
    ServerOrderMgr::SaveOrders();
    // The bytes that other readers of these saves expect.
    EXPECT_EQ(
        *ZoSyncManager::Instance()->GetGameStatBin("ServerOrders"),
        std::string("\x92\x81\xa1o\x96\xa1o\xa6MP_ORB\xfe\x01\xcf\x00\x00\x00\x01\x2a\x05\xf2\x00\xcd\xff\xff"
                    "\x91\xafServer_Reward_a",
                    45));
    ServerOrderMgr::S() = {};
    ServerOrderMgr::Load();
    EXPECT_EQ(ServerOrderMgr::S().QuickEggOrders.At("o").EggCnt, -2);
    EXPECT_EQ(ServerOrderMgr::S().QuickEggOrders.At("o").FeatureId, 65535);
    EXPECT_EQ(ServerOrderMgr::S().ServerRewards[0], "Server_Reward_a");
}

TEST_F(Rewards, PlayersOfPastEventsGetTheirMissingRewardsOnce) {
    ServiceLocator::Instance().GetService<IPersistencyService>().SetBool("ReceivedEventXMasFixReward", true);
    Files::MakeFolder(package.folder + "/Bonus");
    Files::Write(package.folder + "/Bonus/EventHalloweenBonus.json",
                 R"({"bouns":[{"id":"Bush_1","num":4}]})");
    StartStore();
    SaveData_Event played{.m_eventId = k_pastEvent,
                          .m_rewardIds = std::vector<std::string>(10, "x"),
                          .doubleItem = {true, false, false, false, true},
                          .m_hasUserSeenDoubleOffer = true};
    ZoEventManager::S().userEventData = {played};
    auto setGoals = [](int completed, bool isLastThere) {
        SaveData_Level saved;
        for (int i = 0; i < completed; ++i)
            saved.m_goals.push_back({.m_localID = "C" + std::to_string(i), .m_completed = true});
        if (isLastThere) saved.m_goals.push_back({.m_localID = "C4.0"});
        ZoSaveLoad::Save(saved, k_pastLevel);
    };
    setGoals(9, true);
    EXPECT_EQ(FixRewards::Query().Count(), 0);  // the last event there was another one
    ConfigMgr::Instance()->GetLevels().Get(k_pastLevel)->ResetEventData(k_pastEvent);
    for (auto [completed, isLastThere] : {std::pair(8, true), {10, true}, {9, false}}) {
        setGoals(completed, isLastThere);
        EXPECT_EQ(FixRewards::Query().Count(), 1) << completed;
    }
    setGoals(9, true);
    Ask();
    Take();
    Take();
    EXPECT_EQ(g_done, "Dragon_Halloween_0*1 Dragon_Sun_0*1 Bush_1*4 ");
    EXPECT_EQ(FixRewards::Query().Count(), 0);
    Give("Level_Event_Halloween_Fix", "LocalReward");  // sent by the server again and again
    Ask();
    Take();
    EXPECT_EQ(g_done, "Dragon_Halloween_0*1 Dragon_Sun_0*1 Bush_1*4 ");
}

TEST(Bonus, ConsistsOfObjectsThatThePackageHas) {
    Places::SetPackage("build/package");
    for (const char* name : {"EventDesertBonus", "EventHalloweenBonus", "EventXMasBonus"}) {
        Json items = Resources::LoadJson(std::string("Bonus/") + name)["bouns"];
        EXPECT_GT(items.Count(), 0) << name;
        for (const Json& item : items.Items())
            EXPECT_TRUE(FindTemplate(item["id"].AsText())) << item["id"].AsText();
    }
}
