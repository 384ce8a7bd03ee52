#include "engine/platform/DeveloperPanel.h"
#include "objects/Register.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "tests/game/objects/merge/Merging.h"

struct CampTools : Merging {
    void SetUp() override {
        Merging::SetUp();
        AddCampTools();
        Node::Create("Bar")->AddComponent<Component_ObjectInfoBar>();
    }
    void MoveAllLike(Ref<DrawnObject> selected) {
        RunFrame();
        Component_ObjectInfoBar::ShowFor(selected);
        DeveloperPanel::Use("MoveSelectedObjToLeftBorder_5");
        Wait(3);
        ExpectConsistent();
    }
};

TEST_F(CampTools, FiveOfAKindMoveToTheCornerAndTheOneThereGoesIntoABubble) {
    Play({"##########"});
    Put("Seed", 1, 0);
    List<Ref<DrawnObject>> flowers;
    for (int x = 3; x < 10; ++x) flowers.Add(Put("Flower", x, 0));
    MoveAllLike(flowers[0]);
    std::string row;
    for (int x = 0; x < 10; ++x)
        row += std::to_string(flowers.IndexOf(board->GetCell(x, 0)->m_occupant) + 1) + " ";
    EXPECT_EQ(row, "1 2 3 4 5 0 0 0 6 7 ");
    EXPECT_EQ(Count("Seed"), 0);
    const auto* bubbles = DrawnObject::Here().DrawnObjectLists.TryGetValue(&Kind("Loot_Orb_1_Root"));
    ASSERT_TRUE(bubbles && bubbles->Count() == 1);
    EXPECT_EQ(bubbles->First()->CustomLootBundle()->GetPrefabNameAtIndex(0), "Seed");
}

TEST_F(CampTools, LargeObjectsWithoutRoomInTheCornerAreNotLost) {
    Kind("Flower").WidthInTiles = Kind("Flower").HeightInTiles = 2;
    int bubbles = 0;
    for (int round = 0; round < 10; ++round) {
        Play({"####", "####", "####", "####"});
        Ref<DrawnObject> last;
        for (int place = 0; place < 4; ++place)
            last = Kind("Flower").CreateInMetaCell(MetaCell(place % 2 * 2, place / 2 * 2, 2, 2));
        MoveAllLike(last);
        EXPECT_EQ(Count("Flower") + Count("Loot_Orb_1_Root"), 4);
        bubbles += Count("Loot_Orb_1_Root");
        Leave();
    }
    EXPECT_GT(bubbles, 0) << "by chance there was always room";
}
