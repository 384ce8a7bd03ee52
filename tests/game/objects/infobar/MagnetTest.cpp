#include "objects/infobar/MagnetController.h"

#include "core/game/GameSettings.h"
#include "services/AnalyticsTypes.h"
#include "tests/game/objects/merge/Merging.h"

TEST_F(Merging, TheMagnetAlsoGathersAroundAJustDroppedObjectWithoutMerging) {
    Play({"#####", "#####", "#####"});
    GameSettings::S().BlackHoleTipsSeen = true;
    Ref<DrawnObject> middle = Put("Seed", 4, 1);
    for (int y : {0, 2}) Put("Seed", 4, y);
    Drop(middle, 0, 1);
    middle->Select();
    Wait(1);
    MagnetController::Magnet(middle, false).Forget();
    Wait(1);
    middle->Deselect();
    Wait(2);
    EXPECT_EQ(Count("Seed"), 3);
    ExpectConsistent();
}

/// A mark that stayed would exclude its object from all merges.
TEST_F(Merging, TheMagnetLeavesNoMarks) {
    Play({"#####", "#####", "#####"});
    GameSettings::S().BlackHoleTipsSeen = true;
    Ref<DrawnObject> middle = Put("Seed", 0, 0);
    List<Ref<DrawnObject>> others{Put("Seed", 4, 0), Put("Seed", 4, 2), Put("Seed", 2, 2), Put("Seed", 0, 2)};
    auto countMarks = [&] {
        int marks = 0;
        for (const Ref<DrawnObject>& other : others) marks += other && other->_InMagnetStatus;
        return marks;
    };
    RunFrame();
    MagnetController::Magnet(middle, false).Forget();
    EXPECT_GT(countMarks(), 1);
    others[1]->DestroyDrawnObject_Immediate(DeathReasonID::Debug);  // as if it was sold in the meantime
    Wait(4);
    EXPECT_EQ(countMarks(), 0);
    EXPECT_TRUE(board->GetCell(1, 0)->m_occupant) << "they are around the first one";
    ExpectConsistent();

    Drop(others[0], 4, 2);
    Wait(3);
    MagnetController::Magnet(middle, false).Forget();
    EXPECT_GT(countMarks(), 0);
    level->TriggerLevelEnd(EnumLevelEndStatus::LEAVE);
    RunFrame();
    EXPECT_EQ(countMarks(), 0);
}

TEST_F(Merging, TheMagnetDoesNotMoveObjectsHeldByHoney) {
    Play({"########"});
    Ref<DrawnObject> middle = Put("Seed", 0, 0), free = Put("Seed", 5, 0), held = Put("Seed", 7, 0);
    board->GetCell(7, 0)->IsSticky = true;
    Wait(0.1f);
    MagnetController::Magnet(middle, false).Forget();
    Wait(1);
    EXPECT_NE(free->Footprint(), MetaCell(5, 0, 1, 1));
    EXPECT_EQ(held->Footprint(), MetaCell(7, 0, 1, 1));
}
