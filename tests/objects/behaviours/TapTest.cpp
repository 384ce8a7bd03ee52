#include "objects/behaviours/OnTapBehaviorDefinition.h"

#include "core/objects/Globals.h"
#include "loot/LootOrb.h"
#include "objects/merge/Component_DragMomentum.h"
#include "tests/objects/merge/Merging.h"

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

TEST_F(Taps, ABushGivesThemOnceAndWaits) {
    OnTapBehaviorDefinition& taps = OnTap("Flower", 2);
    taps.CreateOnTap = "Spark";
    taps.RechargesTaps = 1;
    taps.RechargeTapEveryNSeconds = 3;
    Kind("Flower").TapRechargeMax = 2;
    Kind("Spark").MatchRecipe = nullptr;
    Play({"####", "####"});
    Ref<DrawnObject> bush = Put("Flower", 1, 0);
    RunFrame();
    for (int sparks : {1, 2, 2}) {
        bush->Tapped();
        RunFrame();
        EXPECT_EQ(Count("Spark"), sparks);
    }
    Wait(3.1f);
    bush->Tapped();
    bush->Tapped();
    RunFrame();
    EXPECT_EQ(Count("Spark"), 3);
}

TEST_F(Taps, ABubbleKeepsWhatFindsNoRoom) {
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
    for (int i = 0; i < 3; ++i) bubble->m_dragMomentum->OnDrag({0, 0.1f});
    bubble->m_dragMomentum->DragReleased();
    Wait(2);
    EXPECT_GT(bubble->Y(), board->GetCell(1, 0)->Center().y + 0.3f);
    EXPECT_EQ(bubble->Z(), bubble->GetProperZDepth());
}
