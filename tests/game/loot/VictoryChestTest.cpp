#include "loot/VictoryChestManager.h"

#include "engine/text/Localization.h"
#include "loot/Currencies.h"
#include "tests/game/objects/merge/Merging.h"

/// A chest that takes two hours, or four gems.
struct VictoryChests : Merging {
    using Chests = VictoryChestManager;
    using State = VictoryChestState;

    void SetUp() override {
        Merging::SetUp();
        Kind("Flower").TimedUnlockSeconds = 7200;
        Kind("Flower").OnTapGemCost = 4;
    }
    static VictoryChestVO& At(int place) { return Chests::S().chestsInventory[size_t(place)]; }
    static void BegunBefore(int place, double seconds) {
        At(place).m_timeUnlockStarted = DateTime::UtcNow().AddSeconds(-seconds);
    }
};

TEST_F(VictoryChests, UnlockOneAtATimeAndOnlyAfterTheirFullTime) {
    Play({"####"});
    for (int i = 0; i < 4; ++i) Chests::AddNewChestToInventory("Flower");  // there is no room for the fourth
    EXPECT_FALSE(Chests::IsThereFreeSpace());
    EXPECT_EQ(At(1).GetState(), State::Locked);
    Chests::StartUnlocking(1);
    EXPECT_EQ(At(1).GetState(), State::Unlocking);
    BegunBefore(1, 7169.5);
    EXPECT_EQ(At(1).TimeToUnlockInSeconds(), 30);
    EXPECT_TRUE(Chests::IsUnlockingInProgress());
    BegunBefore(1, 7199.4);
    EXPECT_EQ(At(1).GetState(), State::Unlocking) << "the time isn't rounded down";

    BegunBefore(1, 7200);
    EXPECT_EQ(At(1).GetState(), State::Ready);
    EXPECT_FALSE(Chests::IsUnlockingInProgress());
    Chests::CollectChest(1, false);
    EXPECT_EQ(At(1).GetState(), State::Empty);
    EXPECT_EQ(Chests::NumberOfOccupiedSlots(), 2);
}

TEST_F(VictoryChests, AChestCollectedInTheCampIsDrawnOnItsCell) {
    Play({"####"});
    level->Data.IsAHomeArea = true;
    Ref<Node> camera = Node::Create("Camera");
    camera->SetPosition({20, 10, -10});
    camera->AddComponent<Camera>()->SetMain(true);
    Chests::AddNewChestToInventory("Flower");
    Chests::CollectChest(0, false);
    Wait(3);
    List<Ref<DrawnObject>> chests = DrawnObject::GetAllDrawnObjects();
    ASSERT_EQ(chests.Count(), 1);
    ASSERT_TRUE(chests[0]->Footprint());
    Vector2 drawn = chests[0]->GetNode()->Position();
    EXPECT_LT((drawn - chests[0]->Footprint().Center).Length(), 0.01f);
}

TEST_F(VictoryChests, TwoCollectedInAFullCampComeInBubblesNextToEachOther) {
    Play({"####", "####", "####"});
    level->Data.IsAHomeArea = true;
    for (const Ref<Cell>& cell : board->AllCells) Put("Sprout", cell->m_xIndex, cell->m_yIndex);
    RunFrame();
    Vector2 middle = Board::MapGridToWorld(2, 1.5f);
    Ref<Node> camera = Node::Create("Camera");
    camera->SetPosition({middle.x, middle.y, -10});
    camera->AddComponent<Camera>()->SetMain(true);
    for (int i = 0; i < 2; ++i) {
        Chests::AddNewChestToInventory("Flower");
        Chests::CollectChest(0, false);
        Wait(4);
    }
    List<Ref<DrawnObject>> bubbles = DrawnObject::Here().OffGridObjects;
    ASSERT_EQ(bubbles.Count(), 2);
    EXPECT_GT((bubbles[0]->Position2D() - bubbles[1]->Position2D()).Length(), 1);
}

TEST_F(VictoryChests, ShowTheirTimeToTheSecond) {
    Localization::SetLanguageCode("en");
    Localization::Import("Script",
                         "Term,en\nTime_Hour_Unit,{0} h\nTime_Minute_Unit,{0} min\nTime_Second_Unit,{0} s\n");
    for (auto [seconds, text] : {std::pair{137045, "38 h 4 min 5 s"},
                                 {7198, "1 h 59 min 58 s"},
                                 {3605, "1 h 0 min 5 s"},
                                 {60, "1 min 0 s"},
                                 {58, "58 s"},
                                 {-3, "0 s"}})
        EXPECT_EQ(Chests::FormatTimeSpanWithUnits(seconds), text);
}

TEST_F(VictoryChests, CanBeOpenedForGemsOnlyOnce) {
    Play({"####"});
    Chests::AddNewChestToInventory("Flower");
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 5);
    EXPECT_TRUE(Chests::TryOpenForGems(0));
    EXPECT_FALSE(Chests::TryOpenForGems(0)) << "the chest has already gone";
    Chests::AddNewChestToInventory("Flower");
    EXPECT_FALSE(Chests::TryOpenForGems(0)) << "it is too expensive now";
    EXPECT_EQ(At(0).GetState(), State::Locked);
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), 1);
}
