#include "loot/BoardOrbs.h"

#include <set>

#include "core/app/GlobalDefine.h"
#include "core/objects/Globals.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/TextMesh.h"
#include "loot/LootBundle.h"
#include "loot/LootController.h"
#include "loot/LootOrb.h"
#include "loot/WindLoot.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "tests/game/level/LevelLife.h"
#include "tests/game/objects/merge/Merging.h"

struct AllOrbs : Merging {
    Ref<DrawnObject> Orb(const List<std::string>& loot) {
        Ref<DrawnObject> orb = LootOrb::Create(loot, CreateReason::Default);
        RunFrame();
        return orb;
    }
};

TEST_F(AllOrbs, TheFullestComeFirstThenByChainPosition) {
    Play({"###"});
    Kind("Seed").HasChain = Kind("Sprout").HasChain = true;
    Kind("Seed").ChainPosition = 1;
    Kind("Sprout").ChainPosition = 2;
    std::vector<Ref<DrawnObject>> orbs{Orb({"Seed", "Seed", "Spark"}),
                                       Orb({"Spark", "Spark"}),
                                       Orb({"Seed"}),
                                       Orb({"Seed"}),
                                       Orb({"Sprout"}),
                                       Orb({"Spark"})};
    for (size_t i = 0; i < orbs.size(); ++i)
        for (size_t j = 0; j < orbs.size(); ++j) {
            int order = BoardOrbs::DrawnObjectLootSort(*orbs[i], *orbs[j]);
            EXPECT_EQ((order > 0) - (order < 0), (i > j) - (i < j)) << i << " and " << j;
        }
    BoardOrbs::MergeAllOrb();
    Wait(2);
    EXPECT_EQ(BoardOrbs::GetAllOrbs().Count(), 5);
    EXPECT_EQ(orbs[2]->m_customLootBundle->Count(), 2);
}

TEST_F(AllOrbs, FromOnePlaceAreNextToEachOtherOnAFullBoard) {
    for (int free : {0, 1}) {  // things already come in bubbles while a few cells are free
        Play({"######", "######", "######", "######"});
        for (const Ref<Cell>& cell : board->AllCells)
            if (board->EmptyLivingCells.Count() > free) Put("Sprout", cell->m_xIndex, cell->m_yIndex);
        RunFrame();
        for (int i = 0; i < 3; ++i)
            DrawnObject::CreateAtPointAndSwoopToFreeCell("Seed", board->Center(), CreateReason::Default);
        Wait(2);
        List<Ref<DrawnObject>> orbs = BoardOrbs::GetAllOrbs();
        ASSERT_EQ(orbs.Count(), 3);
        for (int i = 0; i < 3; ++i)
            EXPECT_GT((orbs[i]->Position2D() - orbs[(i + 1) % 3]->Position2D()).Length(), 1);
        Leave();
    }
}

TEST_F(AllOrbs, CoverNothingWhileThereIsRoom) {
    Play({"#######", "#######", "#######", "#######"});
    for (int x = 0; x < 7; ++x)
        for (int y : {0, 3}) Put("Sprout", x, y);
    for (int i = 0; i < 3; ++i) Globals::SwoopDropToFreeMetaCell(Orb({"Seed"}));
    Wait(2);
    for (const Ref<DrawnObject>& orb : BoardOrbs::GetAllOrbs())
        EXPECT_FALSE(board->GetCell(orb->Position2D())->m_occupant);
}

TEST_F(AllOrbs, ComeToLandIfThereIsNoRoom) {
    Play({"###"});
    for (int x = 0; x < 3; ++x) Put("Sprout", x, 0);
    Ref<DrawnObject> orb = Orb({"Seed"});
    orb->SetRootPosition(Board::MapGridToWorld(8, 0));
    Globals::SwoopDropToFreeMetaCell(orb);
    Wait(2);
    EXPECT_TRUE(board->GetCell(orb->Position2D()));
}

TEST_F(AllOrbs, KeepApartEvenIfThereAreTooMany) {
    Play({"########", "########", "########", "########", "########", "########", "########", "########"});
    for (int i = 0; i < 30; ++i) Globals::SwoopDropToFreeMetaCell(Orb({"Seed"}));
    Wait(2);
    List<Ref<DrawnObject>> orbs = BoardOrbs::GetAllOrbs();
    for (const Ref<DrawnObject>& orb : orbs)
        for (const Ref<DrawnObject>& other : orbs)
            if (orb != other) EXPECT_GT((orb->Position2D() - other->Position2D()).Length(), 0.4f);
}

TEST_F(AllOrbs, AreLinedUpWhereTheyCanStay) {
    Play({"########", "########", "########"});
    for (int i = 0; i < 4; ++i) Orb({"Seed"})->AddComponent<Component_WindCarried>()->Init(5);
    BoardOrbs::ListLootOrb();
    Ref<DrawnObject> first = BoardOrbs::GetAllOrbs().First();
    Vector2 saved = first->GetSaveDataObject().m_position;
    Wait(3);
    EXPECT_EQ(saved, first->Position2D()) << "the saved positions are already the final ones";
    std::set<int> columns;
    for (const Ref<DrawnObject>& orb : BoardOrbs::GetAllOrbs()) {
        EXPECT_TRUE(board->InWideBounds_WorldSpace(orb->Position2D()));
        columns.insert(int(orb->X() * 10));
    }
    EXPECT_EQ(columns.size(), 4u);
}

TEST_F(AllOrbs, TheirRowCoversNeitherNamesNorBoats) {
    Put("FloatingTextPro_ObjectLabel1.node", R"({"name": "Label", "TextMesh": {"style": {"size": 0.33}}})");
    Put("Boat.node", R"({"name": "Boat", "DrawnObject": {}, "TextMesh": {"text": "Ahoy"}})");
    auto kind = std::make_unique<MatchObjectDefinition>();
    kind->PrefabName = "Boat";
    kind->RequiresCellPlacement = false;
    MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
    Play({"########", "########", "########"});
    Ref<DrawnObject> boat = DrawnObject::Create("Boat", CreateReason::Default);
    boat->SetRootPosition(Board::MapGridToWorld(4, -1));
    for (int i = 0; i < 5; ++i) Orb({"Seed"})->SetLabel("A gift for you");
    BoardOrbs::ListLootOrb();
    Wait(3);
    std::vector<Bounds> taken{boat->DrawnBounds()};
    for (const Ref<DrawnObject>& orb : BoardOrbs::GetAllOrbs()) {
        Bounds name = orb->m_root->GetComponentInChildren<TextMesh>()->WorldBounds();
        name.min.z = -100;
        name.max.z = 100;
        for (const Bounds& other : taken) EXPECT_FALSE(name.Intersects(other));
        taken.push_back(name);
    }
}

TEST_F(LevelLife, BubblesTakeTheColourOfTheirContentsIfThePlayerWants) {
    Play();
    Ref<DrawnObject> orb = LootOrb::Create(List<std::string>{"Dragon_Star_0"}, CreateReason::Default);
    RunFrame();
    auto content = orb->GetNode()->Find("Treasure")->GetComponent<SpriteRenderer>();
    EXPECT_EQ(content->SharedMaterial()->Name(), GlobalDefine::Get().MatchObjectMaterial);
    auto look = [&] {
        std::vector<Ptr<Sprite>> sprites;
        for (const auto& each : orb->GetComponentsInChildren<SpriteRenderer>())
            sprites.push_back(each->GetSprite());
        return sprites;
    };
    auto before = look();
    for (bool isAsBefore : {false, true}) {
        LootController::OnOrbColorChange();
        RunFrame();
        EXPECT_EQ(look() == before, isAsBefore);
    }
}
