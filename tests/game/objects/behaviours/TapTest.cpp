#include "objects/behaviours/OnTapBehaviorDefinition.h"

#include "core/objects/Globals.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/core/Time.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/platform/App.h"
#include "foundation/TimerService.h"
#include "loot/LootAdsDefinition.h"
#include "loot/LootOrb.h"
#include "loot/LootTable.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/Component_DragMomentum.h"
#include "tests/game/objects/merge/Merging.h"

struct Taps : Merging {
    static OnTapBehaviorDefinition& OnTap(const std::string& kind, int taps) {
        Kind(kind).NumTaps = {taps, taps};
        Kind(kind).TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
        return *Kind(kind).TapBehavior;
    }
    void Fill(const std::string& kind) {
        for (const Ref<Cell>& cell : board->AllCells)
            if (!cell->m_occupant) Put(kind, cell->m_xIndex, cell->m_yIndex);
        RunFrame();
    }
};

TEST_F(Taps, ABushGivesItsLootOnceAndThenRecharges) {
    OnTapBehaviorDefinition& taps = OnTap("Flower", 2);
    taps.CreateOnTap = "Spark";
    taps.RechargesTaps = 1;
    taps.RechargeTapEveryNSeconds = 3;
    Kind("Flower").TapRechargeMax = 2;
    Kind("Spark").MatchRecipe = nullptr;
    Put("Flower.node", R"({"name": "Flower", "DrawnObject": {}, "SpriteRenderer": {"sprite": "ripe"},
                           "Component_PickedLook": {"picked": "bare"}})");
    Play({"####", "####"});
    Ref<DrawnObject> bush = Put("Flower", 1, 0);
    auto picture = [&] { return bush->GetComponent<SpriteRenderer>()->GetSprite(); };
    Ptr<Sprite> ripe = picture();
    RunFrame();
    for (int sparks : {1, 2, 2}) {
        EXPECT_EQ(picture() == ripe, bush->m_tapsLeft > 0);
        bush->Tapped();
        RunFrame();
        EXPECT_EQ(Count("Spark"), sparks);
    }
    EXPECT_NE(picture(), ripe);
    Wait(3.1f);
    EXPECT_EQ(picture(), ripe);
    bush->Tapped();
    bush->Tapped();
    RunFrame();
    EXPECT_EQ(Count("Spark"), 3);
}

TEST_F(Taps, LootWithoutRoomComesLaterEvenAfterALoad) {
    OnTapBehaviorDefinition& taps = OnTap("Flower", 1);
    taps.CreateOnTap = "Seed";
    taps.CreationCount_Range = {3, 3};
    taps.BonusLoot = "Spark";
    taps.DieOnTap = true;
    Kind("Seed").MatchRecipe = Kind("Spark").MatchRecipe = nullptr;
    const std::vector<std::string> rows{"####", "####", "####"};
    Play(rows);
    Ref<DrawnObject> chest = Put("Flower", 0, 0);
    Fill("Sprout");
    for (int x = 1; x < 4; ++x) board->GetCell(x, 2)->m_occupant->DestroyDrawnObject();  // two stay free
    chest->Tapped();
    Wait(2);
    EXPECT_EQ(Count("Seed"), 1);
    EXPECT_EQ(chest->m_tapsLeft, 1);

    Reopen(rows, Save());
    chest = board->GetCell(0, 0)->m_occupant;
    ASSERT_TRUE(chest);
    for (int x = 0; x < 4; ++x) board->GetCell(x, 1)->m_occupant->DestroyDrawnObject();
    chest->Tapped();
    Wait(2);
    EXPECT_FALSE(chest);
    EXPECT_EQ(Count("Seed"), 3);
    EXPECT_EQ(Count("Spark"), 1);
}

TEST_F(Taps, AJackpotGivesEachObjectOnceBeforeItShuffles) {
    auto group = std::make_shared<LootAdsDefinition>();
    group->GroupProb = 1000000;
    group->m_Type = 1;
    group->ItemID = {"Seed", "Sprout", "Spark"};
    group->ItemCnt = {1, 1, 1};
    group->ItemProb = {1, 1, 1};
    LootAdsDefinition::S().Definitions.Set("Deal", group);
    LootTable::RegisterLootGroup("Deal");
    OnTap("Flower", 6).CreateOnTap = "Deal";
    Kind("Flower").TapUseJackpot = true;
    for (const char* name : {"Seed", "Sprout", "Spark"}) Kind(name).MatchRecipe = nullptr;
    const std::vector<std::string> rows{"####", "####", "####"};
    Play(rows);
    Put("Flower", 0, 0);
    RunFrame();
    for (int round = 1; round <= 2; ++round) {
        for (int tap = 0; tap < 3; ++tap) {
            board->GetCell(0, 0)->m_occupant->Tapped();
            Wait(1);
            if (tap == 1) Reopen(rows, Save());
        }
        for (const char* name : {"Seed", "Sprout", "Spark"}) EXPECT_EQ(Count(name), round) << name;
    }
}

TEST_F(Taps, ATapThatGivesNothingNeedsNoRoom) {
    OnTapBehaviorDefinition& taps = OnTap("Flower", 3);
    taps.CreateOnTap = "Seed";
    taps.OnTap_InvalidInput = int(TapBehaviorInput::Default);
    Play({"##"});
    Fill("Flower");
    Ref<DrawnObject> flower = board->GetCell(0, 0)->m_occupant;
    flower->Tapped();
    EXPECT_EQ(flower->m_tapsLeft, 2);
}

TEST_F(Taps, AWonderIsRipeFourHoursAfterItWasMade) {
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    constexpr int k_wait = 4 * 60 * 60;
    OnTapBehaviorDefinition& taps = OnTap("Flower", 1);
    taps.CreateOnTap = "Spark";
    taps.RechargesTaps = 1;
    taps.UseRealTime = true;
    taps.RechargeTapEveryNSeconds = k_wait;
    Kind("Flower").TapRechargeMax = 1;
    Kind("Flower").Event_CreatedFunction = {"Created_MakeTapZero"};
    const std::vector<std::string> rows{"####"};
    Play(rows);
    Put("Flower", 0, 0);
    auto tapAfter = [&](int seconds) {
        auto save = Save();
        save->m_drawnObjectsData[0].m_nextTapRechargeStamp -= seconds;
        Reopen(rows, save);
        board->GetCell(0, 0)->m_occupant->Tapped();
        RunFrame();
        return Count("Spark");
    };
    RunFrame();
    EXPECT_EQ(tapAfter(0), 0);
    EXPECT_EQ(tapAfter(k_wait - 60), 0);
    EXPECT_EQ(tapAfter(60), 1);
    EXPECT_EQ(board->GetCell(0, 0)->m_occupant->m_tapsLeft, 0);
}

TEST_F(Taps, RechargeWhileTheGameIsSuspended) {
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    OnTapBehaviorDefinition& taps = OnTap("Flower", 0);
    taps.RechargesTaps = 1;
    taps.UseRealTime = true;
    taps.RechargeTapEveryNSeconds = 3600;
    Kind("Flower").TapRechargeMax = 3;
    Play({"##"});
    Ref<DrawnObject> flower = Put("Flower", 0, 0);
    auto pass = [](double seconds) {
        frameclock::SetUtcStart(Time::UtcTicks() - int64_t(Time::FrameClock() * 1e7) +
                                int64_t(seconds * 1e7));
        for (int i = 0; i < 5; ++i) RunFrame();
    };
    RunFrame();
    for (auto [hours, left, next] : {std::tuple{0.5, 0, 1800}, {2, 2, 1800}, {9, 3, 3600}}) {
        pass(hours * 3600);
        EXPECT_EQ(flower->m_tapsLeft, left);
        EXPECT_NEAR(flower->m_tapRechargeTimer->TimeLeft(), next, 3);
    }

    // A clock that is set back makes the wait a little longer, but the next one no shorter.
    flower->Tapped();
    pass(3598);
    pass(-3);
    Wait(3);
    EXPECT_EQ(flower->m_tapsLeft, 2);
    Wait(4);
    EXPECT_EQ(flower->m_tapsLeft, 3);
    flower->Tapped();
    EXPECT_NEAR(flower->m_tapRechargeTimer->TimeLeft(), 3600, 3);
}

TEST_F(Taps, AutomaticTapsContinueAfterTheObjectWasHeld) {
    OnTapBehaviorDefinition& taps = OnTap("Flower", 1);
    taps.CreateOnTap = "Seed";
    taps.AutoTap_Seconds = 2;
    Kind("Flower").InfiniteTaps = true;
    Kind("Seed").MatchRecipe = nullptr;
    Play({"####", "####"});
    Ref<DrawnObject> flower = Put("Flower", 0, 0);
    HoldOver(flower, 1, 0);
    Wait(2);
    EXPECT_EQ(Count("Seed"), 0);
    flower->Deselect();
    Wait(5);
    EXPECT_EQ(Count("Seed"), 3);
}

TEST_F(Taps, CountOnlyIfSomethingWasOpened) {
    CustomCalls::Register("Opens", [](Ref<DrawnObject>, CallDetails) { return true; });
    CustomCalls::Register("Offers", [](Ref<DrawnObject>, CallDetails) { return false; });
    struct Case {
        const char *call, *loot;
        bool counts;
    };
    for (Case each : {Case{"Opens", "", true}, {"Offers", "", false}, {"Offers", "Spark", true}}) {
        OnTapBehaviorDefinition& taps = OnTap("Flower", 1);
        taps.Event_CustomTapFunction = each.call;
        taps.CreateOnTap = each.loot;
        Play({"##"});
        Ref<DrawnObject> chest = Put("Flower", 0, 0);
        RunFrame();
        actions.clear();
        chest->Tapped();
        EXPECT_EQ(actions.find("Activate") != std::string::npos, each.counts) << each.call << each.loot;
        Leave();
    }
}

TEST_F(Taps, ATableRowWithoutAnActionIsIgnored) {
    ExcelTable table{{"Prefab", "On Tap: Die", "On Tap: Gem Cost", "On Tap: Recharge Every N Seconds",
                      "On Tap: Recharge Every N Seconds RealTime"},
                     {{2, {"Price", "", "3", "", ""}},
                      {3, {"Stays", "false", "3", "", ""}},
                      {4, {"Grows", "x", "", "60", "0"}}}};
    Merging::Put("Rows.bytes", table.ToBytes());
    std::vector<std::unique_ptr<OnTapBehaviorDefinition>> read;
    for (const ExcelRow& row : ExcelTextDatabaseLoader(std::vector<std::string>{"Rows"}))
        read.push_back(OnTapBehaviorDefinition::CreateIfHasBehaviors(row));
    EXPECT_FALSE(read[0]);
    ASSERT_TRUE(read[1]);
    EXPECT_FALSE(read[1]->DieOnTap);
    EXPECT_EQ(read[1]->OnTapGemCost, 3);
    EXPECT_EQ(read[2]->RechargeTapEveryNSeconds, 60) << "an invalid second time changes nothing";
    EXPECT_FALSE(read[2]->UseRealTime);
}

TEST_F(Taps, ABubbleKeepsWhatHasNoRoom) {
    OnTapBehaviorDefinition& taps = OnTap("Loot_Orb_1_Root", 1);
    taps.CreateOnTap = "Seed";
    taps.DieOnTap = true;
    Play({"####", "####"});
    Fill("Flower");
    Ref<DrawnObject> bubble = LootOrb::Create(List<std::string>{"Seed", "Sprout"}, CreateReason::Default);
    RunFrame();
    for (int tap = 0; tap < 3; ++tap) {
        bubble->Tapped();
        Wait(1);
        ASSERT_TRUE(bubble);
        EXPECT_EQ(bubble->m_customLootBundle->Count(), 2);
    }
    for (int x = 0; x < 4; ++x) board->GetCell(x, 0)->m_occupant->DestroyDrawnObject();
    bubble->Tapped();
    Wait(2);
    EXPECT_FALSE(bubble);
    EXPECT_EQ(Count("Seed") + Count("Sprout"), 2);
    ExpectConsistent();
}

TEST_F(Taps, ABubbleLeavesAFullBoardsKeyholeAlone) {
    Play({"####", "####"});
    Ref<Cell> keyhole = board->GetCell(3, 1);
    keyhole->IsKeyhole = true;
    Fill("Flower");
    keyhole->m_occupant->DestroyDrawnObject();
    Ref<DrawnObject> bubble = LootOrb::Create("Seed", CreateReason::Default);
    bubble->SetRootPosition(board->GetCell(0, 0)->Center());
    Globals::SwoopDropToFreeMetaCell(bubble);
    Wait(2);
    EXPECT_TRUE(board->GetCell(0, 0)->ContainsPoint(bubble->Position2D()));
}

TEST_F(Taps, ABubbleFlungAwayIsDrawnWhereItComesToRest) {
    Play({"####", "####", "####", "####"});
    Ref<DrawnObject> bubble = LootOrb::Create("Seed", CreateReason::Default);
    bubble->SetRootPosition(board->GetCell(1, 0)->Center());
    Wait(1);
    App::SetFrameRate(30);  // unless the player wants more
    frameclock::SetFixedStep(1 / 30.0);
    RunFrame();
    for (int i = 0; i < 3; ++i) bubble->m_dragMomentum->OnDrag({0, 0.1f});
    bubble->m_dragMomentum->DragReleased();
    Wait(2);
    EXPECT_GT(bubble->Y(), board->GetCell(1, 0)->Center().y + 0.4f);
    EXPECT_EQ(bubble->Z(), bubble->GetProperZDepth());
}

TEST_F(Taps, ABubbleLetGoAfterASlowFrameStaysNearTheFinger) {
    Play({"####", "####", "####", "####"});
    Ref<DrawnObject> bubble = LootOrb::Create("Seed", CreateReason::Default);
    bubble->SetRootPosition(board->GetCell(1, 0)->Center());
    Wait(1);
    frameclock::SetFixedStep(0.5);
    RunFrame();
    bubble->m_dragMomentum->OnDrag({0, 1});
    frameclock::SetFixedStep(1 / 60.0);
    bubble->m_dragMomentum->DragReleased();
    Wait(2);
    EXPECT_LT(bubble->Y(), board->GetCell(1, 0)->Center().y + 0.5f);
}
