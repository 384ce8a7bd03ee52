#include "core/services/ServiceLocator.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiButton.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orbmachine/OrbMachineAreaMgr.h"
#include "features/orbmachine/OrbMachineMgr.h"
#include "features/orbmachine/OrbMachineToBubbleMgr.h"
#include "features/orders/ServerOrderMgr.h"
#include "foundation/TimerService.h"
#include "level/LevelUtils.h"
#include "localserver/LocalServer.h"
#include "loot/BoardOrbs.h"
#include "loot/Currencies.h"
#include "loot/LootOrb.h"
#include "objects/merge/DrawnObject.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "server/client/UserInfo.h"
#include "tests/base/save/PlayedGame.h"

namespace {
constexpr const char* k_thing = "Flower_5";

Shared<LootBundle> BundleOf(const char* thing) {
    auto bundle = Make<LootBundle>();
    bundle->AddLoot(thing);
    return bundle;
}

/// A player in the camp with steam, magic and bubbles, with the machine's questions turned off.
struct OrbMachine : PlayedGame {
    void SetUp() override {
        PlayedGame::SetUp();
        Localization::Initialize();
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        Fen_Server& client = Fen_Server::GetInstance();
        Await(client.Login3rd(R"({"plat":"local","token":"a","openid":"me"})", "Halyard"));
        for (const char* asset : {"STEAMS", "MACHIN"}) GameServer::Inside()->GiveAssets("me", asset, 100);
        ASSERT_EQ(PlayInCamp(), GameStateID::InLevel);
        Await(ServerOrderMgr::QueryUnConsumedOrder());
        Await(MagicPoolMgr::Instance().WatchAds());
        Await(MagicPoolMgr::Instance().StartActionByServer(MagicPoolMgr::k_orbMachine, 1));
        Machine().MachineData.SetSettingFlags(0);
        RunFrames(5);
    }
    static void RunFrames(int count) {
        while (count-- > 0) RunFrame();
    }
    static OrbMachineMgr& Machine() { return OrbMachineMgr::GetInstance(); }
    static int Steam() { return Currencies::GetCurrencyAmount(CurrencyID::Steam); }
    static int Inside() { return Machine().MachineData.OrbsCnt; }
    static int Bubbles() { return BoardOrbs::GetAllOrbs().Count(); }
    static Ref<DrawnObject> MakeBubble() {
        Ref<DrawnObject> orb = LootOrb::Create(k_thing, CreateReason::Default);
        orb->SetRootPosition({6, 3});
        RunFrames(2);
        return orb;
    }
    static Ref<DrawnObject> MakeThing() {
        Ref<DrawnObject> thing = DrawnObject::CreateInFreeCell(k_thing, {});
        RunFrames(2);
        return thing;
    }
    static int64_t MagicLeft() {
        Await(MagicPoolMgr::Instance().Query());
        return MagicPoolMgr::Instance().GetActiveRemindTime();
    }
    static bool HasOpenOrders() {
        for (const auto& order : ServerOrderMgr::S().QuickEggOrders)
            if (order.value.OrderStatus == 0) return true;
        return false;
    }
};
}  // namespace

TEST(OrbMachineData, NeedsSortingOnlyAfterAnAddition) {
    OrbMachineData data;
    data.SetSettingFlags(0);
    data.AddBundle2List(BundleOf("Shell_1"));
    EXPECT_FALSE(data.NeedSort());
    data.AddBundle2List(BundleOf("Flower_1"));
    EXPECT_TRUE(data.Sort());
    EXPECT_FALSE(data.Sort());
    EXPECT_EQ(data.OrbsCnt, 2);
}

TEST(ServerOrders, NeverShareAnIdEvenWhenTheClockStandsStill) {
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    auto newId = [] { return ServerOrderMgr::Create(QuickEggOrder::k_mergeOrb, "merge", 60).OrderId; };
    EXPECT_NE(newId(), newId());
}

TEST(OrbMachineArea, IsRotatedCounterclockwise) {
    for (int i = 0; i < 50; ++i) {
        Vector3 place = OrbMachineAreaMgr::GetRandomPosition({10, 5, 0}, {4, 0}, 90);
        EXPECT_NEAR(place.x, 10, 1e-4);
        EXPECT_LE(std::abs(place.y - 5), 2.001f);
    }
}

TEST_F(OrbMachine, ChargesSteamOnlyForObjectsThatAreStillThere) {
    int steam = Steam(), bubbles = Bubbles();
    Ref<DrawnObject> thing = MakeThing();
    Await(Machine().ToBubbleAction(thing));
    EXPECT_FALSE(thing);
    EXPECT_EQ(Bubbles(), bubbles + 1);
    EXPECT_EQ(Steam(), steam - 1);

    Task<> late = Machine().ToBubbleAction(thing = MakeThing());
    thing->DestroyDrawnObject(DeathReasonID::Sold);
    Await(late);
    EXPECT_EQ(Bubbles(), bubbles + 1);
    EXPECT_EQ(Steam(), steam - 1) << "the price of the other one was refunded";
    EXPECT_FALSE(HasOpenOrders());
}

TEST_F(OrbMachine, RefundsSteamWhenTheServersAnswerWasLost) {
    int steam = Steam();
    Ref<DrawnObject> thing = MakeThing();
    GameServer::Inside()->AddFault({.route = "/api/pb.CLMakeOrb", .lose = true});
    Await(Machine().ToBubbleAction(thing));
    GameServer::Inside()->EndFaults();
    ASSERT_TRUE(thing);
    EXPECT_FALSE(thing->IsBusy());
    EXPECT_EQ(Steam(), steam);
}

TEST_F(OrbMachine, RefundsSteamToAPlayerWhoLeft) {
    int steam = Steam();
    Ref<DrawnObject> thing = MakeThing();
    Task<> wrapping = Machine().ToBubbleAction(thing);
    LevelUtils::LeaveCurrentLevel();
    Await(wrapping);
    EXPECT_TRUE(thing) << "it is still there when the camp is saved";
    EXPECT_EQ(Steam(), steam);
    EXPECT_FALSE(HasOpenOrders());
}

TEST_F(OrbMachine, StoresBubblesForMagicWhileThereIsRoom) {
    int64_t magic = MagicLeft();
    Ref<DrawnObject> orb = MakeBubble();
    Await(Machine().StartAddOrb2Machine(orb));
    EXPECT_FALSE(orb);
    EXPECT_EQ(Inside(), 1);
    EXPECT_NEAR(double(MagicLeft()), double(magic - 120), 3);

    while (Inside() < OrbMachineMgr::OrbMachineMax - 1)
        Machine().MachineData.AddBundle2List(BundleOf(k_thing));
    Ref<DrawnObject> first = MakeBubble(), second = MakeBubble();
    Task<> adding = Machine().StartAddOrb2Machine(first);
    EXPECT_TRUE(Machine().CheckOrbMachineIsMax()) << "one is being added";
    Await(Machine().StartAddOrb2Machine(second));
    Await(adding);
    EXPECT_TRUE(second);
    EXPECT_EQ(Inside(), OrbMachineMgr::OrbMachineMax);

    int bubbles = Bubbles(), points = Currencies::GetCurrencyAmount(CurrencyID::Orbs);
    EXPECT_TRUE(Await(Machine().MergeOrbs()));
    EXPECT_EQ(Inside(), 0);
    EXPECT_EQ(Bubbles(), bubbles + 1);
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Orbs), points - 60);
}

TEST_F(OrbMachine, RefundsMagicToAPlayerWhoLeft) {
    int64_t magic = MagicLeft();
    Task<> adding = Machine().StartAddOrb2Machine(MakeBubble());
    LevelUtils::LeaveCurrentLevel();
    Await(adding);
    EXPECT_EQ(Inside(), 0);
    EXPECT_NEAR(double(MagicLeft()), double(magic), 5);
    EXPECT_FALSE(HasOpenOrders());
}

TEST_F(OrbMachine, RefundsMagicOnceTheServerCanBeReachedAgain) {
    int64_t magic = MagicLeft();
    GameServer::Inside()->AddFault({.route = "/api/", .lose = true});
    Await(Machine().StartAddOrb2Machine(MakeBubble()));
    GameServer::Inside()->EndFaults();
    EXPECT_EQ(Inside(), 0);
    EXPECT_TRUE(HasOpenOrders());
    Await(DelayUnscaled(70));
    RunFrames(30);
    EXPECT_FALSE(HasOpenOrders());
    EXPECT_GT(MagicLeft(), magic - 110);  // 70 seconds of it have passed
}

TEST_F(OrbMachine, KeepsTheOrderOfItsBubbles) {
    Machine().ShowOrbMachine();
    Machine().MachineData.AddBundle2List(BundleOf("Shell_1"));
    Machine().SaveSettings();  // once everything is sorted
    Machine().MachineData.AddBundle2List(BundleOf(k_thing));
    Await(ZoSaveLoad::SavePlayedLevel());
    ASSERT_EQ(PlayAgain(), GameStateID::InLevel);
    const OrbMachineData& data = Machine().MachineData;
    ASSERT_EQ(data.OrbsCnt, 2);
    EXPECT_EQ(data.BundlesInOrbMachine()[1]->GetPrefabNameAtIndex(0), k_thing);
    EXPECT_TRUE(data.HasShown);
    EXPECT_FALSE(data.IsSettingEnabled(OrbMachineSettingsEnum::MakeOrb_SingleConfirm));
    EXPECT_TRUE(Machine().Sort());
    Await(ZoSaveLoad::SavePlayedLevel());
    ASSERT_EQ(PlayAgain(), GameStateID::InLevel);
    EXPECT_EQ(Machine().MachineData.BundlesInOrbMachine()[1]->GetPrefabNameAtIndex(0), "Shell_1");
    EXPECT_FALSE(Machine().MachineData.NeedSort());
}

TEST_F(OrbMachine, SavesWhatIsPutInAndTakenOut) {
    auto comeBack = [] {
        Await(ZoSaveLoad::SavePlayedLevel());
        ASSERT_EQ(PlayAgain(), GameStateID::InLevel);
        Machine().MachineData.SetSettingFlags(0);
    };
    Await(Machine().StartAddOrb2Machine(MakeBubble()));
    comeBack();
    ASSERT_EQ(Inside(), 1);
    Await(Machine().ExitOrbMachine(Machine().MachineData.BundlesInOrbMachine()[0]));
    comeBack();
    EXPECT_EQ(Inside(), 0);
    EXPECT_EQ(Bubbles(), 1);
}

TEST_F(OrbMachine, ALongTouchDoesWhatATapDoesnt) {
    Machine().OnLongTouch(MakeBubble());
    RunFrames(60);
    EXPECT_EQ(Inside(), 1);
    Machine().MachineData.SetSetting(OrbMachineSettingsEnum::AddOrb_ModeOne, true);
    Machine().OnLongTouch(MakeBubble());
    RunFrames(5);
    EXPECT_EQ(PopupManager::GetCurrentDefinition()->PrefabName, "ModalDialog_BubbleChoiceTips2");
}

TEST_F(OrbMachine, OpensTheMergePageToSortBubbles) {
    OrbMachineData& data = Machine().MachineData;
    data.Unlocked = true;
    Machine().OnTap();
    RunFrames(30);
    Ref<Node> screen = PopupManager::GetCurrentTransition()->GetNode();
    ASSERT_EQ(data.PageIndex, OrbMachineData::Merge);
    data.PageIndex = OrbMachineData::How;
    screen->Find("Merge/Tidy")->GetComponent<UiButton>()->Click();
    RunFrames(5);
    ASSERT_EQ(PopupManager::GetCurrentDefinition()->PrefabName, "BuyConfirm_Universal");
    PopupManager::GetCurrentDefinition()->Confirm();
    PopupManager::GetCurrentDefinition()->TryClosePanel();
    RunFrames(30);
    EXPECT_EQ(data.PageIndex, OrbMachineData::Merge);
}

TEST_F(OrbMachine, AsksOnlyOnceWhetherToEndBubbleMode) {
    auto& mode = OrbMachineToBubbleMgr::Instance();
    mode.SetToBubbleMode(true);
    // The question waits until the player has put down what they are dragging.
    for (int second = 300; second < 303; ++second) mode.OnTick(Time::GameTime() + second);
    RunFrames(5);
    ASSERT_TRUE(PopupManager::GetCurrentTransition());
    PopupManager::HideCurrent();
    RunFrames(30);
    EXPECT_FALSE(PopupManager::GetCurrentTransition());
}

TEST_F(OrbMachine, EndsBubbleModeWhenThePlayerLeaves) {
    auto& mode = OrbMachineToBubbleMgr::Instance();
    mode.SetToBubbleMode(true);
    LevelUtils::LeaveCurrentLevel();
    EXPECT_FALSE(mode.InBubbleMode);
}
