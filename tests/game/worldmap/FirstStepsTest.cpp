#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "creatures/Monster.h"
#include "tests/game/level/LevelLife.h"
#include "ui/BouncingArrow.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"
#include "worldmap/tips/TomeTip.h"

/// Players who only follow the arrow have a dragon after three moves.
TEST_F(LevelLife, TheArrowLeadsToTheFirstDragon) {
    Play();
    frameclock::SetFixedStep(1 / 60.0);
    auto run = [](int frames, auto&& isDone) {
        while (frames-- > 0 && !isDone()) RunFrame(false);
    };
    auto isShown = [] { return BouncingArrow::Shown() == "InWorld_Generic"; };
    for (int move = 0; move < 3; ++move) {
        run(1500, isShown);
        Ref<Node> arrow;
        for (const Ref<BouncingArrow>& each : FindComponents<BouncingArrow>(false))
            if (each->GetNode()->Name().starts_with("InWorld_HelpArrow")) arrow = each->GetNode();
        ASSERT_TRUE(arrow) << "after " << move << " moves";
        Vector2 from = arrow->Position(), to = from;
        run(90, [&] {
            if (Vector2 now = arrow->Position(); (now - from).Length() > (to - from).Length()) to = now;
            return false;
        });
        if (TomeTip::AnyTutorialShowing()) NGUI_TomeTipDialog::Instance()->Tapped();
        Ref<DrawnObject> thing = Board::Instance()->GetCell(from)->m_occupant;
        Ref<Cell> place = Board::Instance()->GetCell(to);
        ASSERT_TRUE(thing && place);
        thing->Select();
        thing->FollowPlayerTo(MetaCell(place->m_xIndex, place->m_yIndex, 1, 1));
        thing->Deselect();
        run(600, [&] { return !isShown(); });
    }
    run(600, [] { return !Monster::S().Monsters.IsEmpty(); });
    EXPECT_FALSE(Monster::S().Monsters.IsEmpty());
}
