#include "objects/behaviours/TrashCan.h"

#include "core/services/ServiceLocator.h"
#include "foundation/TimerService.h"
#include "objects/behaviours/LifeTimer.h"
#include "popups/PopupManager.h"
#include "popups/UIPanelManager.h"
#include "tests/game/objects/merge/Merging.h"

/// Flowers are trash cans, which take a minute.
struct TrashCans : Merging {
    void SetUp() override {
        Merging::SetUp();
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        Merging::Put("ModalDialogGeneric2Button.node",
                     R"({"name": "Question", "UiWidget": {}, "Component_NGUI_UITransition": {}})");
        Kind("Flower").destructionTime = 60;
    }
    Ref<DrawnObject> OpenWithCan() {
        Play({"####"});
        Ref<DrawnObject> can = Put("Flower", 0, 0);
        Component_TrashCan::BecomeTrashcan(can);
        Ref<DrawnObject> seed = Put("Seed", 2, 0);
        RunFrame();
        EXPECT_TRUE(Component_TrashCan::TakeDropped(can, seed));
        return can;
    }
    void Agree() {
        Ref<Node> screen = Node::Create("Screen", board->GetNode());
        screen->AddComponent<UIPanelManager>()->ModalPanel = screen;
        screen->AddComponent<PopupManager>();
        RunFrame();
        PopupManager::GetCurrentDefinition()->ConfirmCallback();
        PopupManager::RemoveCurrentOrFromQueue(PopupManager::GetCurrentDefinition());
        RunFrame();
    }
    void ComeBack() {
        Reopen({"####"}, Save());
        Wait(2);
    }
    Ref<Component_TrashCan> Can() {
        return DrawnObject::Here()
            .DrawnObjectLists[&Kind("Flower")]
            .First()
            ->GetComponent<Component_TrashCan>();
    }
};

TEST_F(TrashCans, LeavingBeforeAnsweringReturnsTheObject) {
    OpenWithCan();
    EXPECT_EQ(Save()->m_drawnObjectsData.size(), 1u) << "the other one is in the can";
    ComeBack();
    EXPECT_EQ(Count("Seed"), 1);
    EXPECT_TRUE(Can()->CanTrash());
}

TEST_F(TrashCans, AnObjectKeptAfterAllReturnsToItsCellEvenOnAFullBoard) {
    Ref<DrawnObject> can = OpenWithCan();
    for (int x : {1, 3}) Put("Sprout", x, 0);
    can->GetComponent<Component_TrashCan>()->ReleaseRubbish();
    Wait(1);
    ASSERT_TRUE(board->GetCell(2, 0)->m_occupant);
    EXPECT_EQ(board->GetCell(2, 0)->m_occupant->PrefabName, "Seed");
    ExpectConsistent();
}

TEST_F(TrashCans, TheirContentsCanBeTakenBackUntilTheTimeIsUp) {
    OpenWithCan();
    Agree();
    auto halfway = Save();
    halfway->m_drawnObjectsData[0].m_TrashcanInfo->completeUnix -= 30;
    Reopen({"####"}, halfway);
    Wait(2);
    EXPECT_NEAR(Can()->GetComponent<LifeTimer>()->Value(), 0.5f, 0.06f);
    EXPECT_EQ(Count("Seed"), 0);
    EXPECT_EQ(Can()->GetRubbishPrefabName(), "Seed");
    Can()->ReleaseRubbish();
    Wait(2);
    EXPECT_EQ(Count("Seed"), 1);

    ASSERT_TRUE(Component_TrashCan::TakeDropped(Can()->GetComponent<DrawnObject>(),
                                                DrawnObject::Here().DrawnObjectLists[&Kind("Seed")].First()));
    Agree();
    auto save = Save();
    save->m_drawnObjectsData[0].m_TrashcanInfo->completeUnix -= 100;
    Can()->GetComponent<LifeTimer>()->SpeedUpTotal();
    Reopen({"####"}, save);
    Wait(2);
    EXPECT_EQ(Can()->GetRubbishPrefabName(), "");
    EXPECT_EQ(Count("Seed"), 0);

    ASSERT_TRUE(Component_TrashCan::TakeDropped(Can()->GetComponent<DrawnObject>(), Put("Seed", 2, 0)));
    Agree();
    Can()->SpeedUp();
    Wait(58);
    EXPECT_TRUE(Can()->CanTrash());

    ASSERT_TRUE(Component_TrashCan::TakeDropped(Can()->GetComponent<DrawnObject>(), Put("Seed", 2, 0)));
    Agree();
    save = Save();
    save->m_drawnObjectsData[0].m_TrashcanInfo->completeUnix += 86400;  // the clock has been set back
    Reopen({"####"}, save);
    Wait(62);
    EXPECT_TRUE(Can()->CanTrash());
}

TEST_F(TrashCans, RefusedObjectsGoBackAndTheCanStays) {
    Merging::Put("Highlight_Red1x1.node", R"({"name": "Red"})");
    Ref<DrawnObject> can = OpenWithCan();
    Agree();
    auto drop = [&](Ref<DrawnObject> object, bool isRefused) {
        HoldOver(object, 0, 0);
        EXPECT_EQ(board->GetCell(0, 0)->HighlightedRed(), isRefused);
        object->Deselect();
        Wait(2);
        EXPECT_EQ(board->GetCell(0, 0)->m_occupant, can);
        EXPECT_FALSE(board->GetCell(0, 0)->HighlightedRed());
        EXPECT_EQ(object->State(), MatchStateID::Idle);
    };
    drop(Put("Seed", 2, 0), true);  // the can is busy
    Wait(60);
    Kind("Sprout").Categories.Add(CategoryID::Bushes);
    Kind("Sprout").PreventSellIfLastInThisCategory = CategoryID::Bushes;
    drop(Put("Sprout", 3, 0), false);
    EXPECT_EQ(Count("Sprout"), 1) << "it is the last of its kind";
}
