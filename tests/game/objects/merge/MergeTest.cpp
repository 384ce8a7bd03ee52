#include "Merging.h"
#include "core/objects/Globals.h"
#include "engine/input/Input.h"
#include "loot/Currencies.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "sound/AudioManager.h"

TEST_F(Merging, ThreeBecomeOneFiveBecomeTwo) {
    struct Case {
        int inputs, sprouts, seedsLeft;
        const char* actions;
    };
    for (const Case& each : {Case{2, 0, 2, ""},
                             {3, 1, 0, "Match1 "},
                             {4, 1, 1, "Match1 "},
                             {5, 2, 0, "Match5Groups1 Match5Plus1 Match1 "},
                             {7, 2, 1, "Match5Groups1 Match5Plus1 Match1 "},
                             {10, 4, 0, "Match5Groups2 Match5Plus2 Match1 "}}) {
        SCOPED_TRACE(each.inputs);
        Play({"##############", "##############"});
        for (int x = 1; x < each.inputs; ++x) Put("Seed", x, 0);
        Ref<DrawnObject> last = Put("Seed", 12, 1);
        RunFrame();
        actions.clear();
        Drop(last, 0, 0);
        Wait(3);
        EXPECT_EQ(Count("Sprout"), each.sprouts);
        EXPECT_EQ(Count("Seed"), each.seedsLeft);
        EXPECT_TRUE(actions.starts_with(each.actions)) << actions;
        ExpectConsistent();
        Leave();
    }
}

TEST_F(Merging, AJumpEndsAtOnceOnTheNearestFreeCell) {
    Play({"####"});
    Put("Seed", 0, 0);
    Ref<DrawnObject> sprout = DrawnObject::Create("Sprout", CreateReason::Default);
    sprout->SetRootPosition(MetaCell(0, 0, 1, 1).Center);
    Globals::JumpDropToFreeMetaCell(sprout);
    EXPECT_EQ(sprout->Position2D(), MetaCell(1, 0, 1, 1).Center);
    RunFrame();
    ExpectConsistent();
}

TEST_F(Merging, MergingFivePlaysTheSoundOfTheLevel) {
    Put("AudioPlayer3D.node", R"({"AudioSource": {}, "Component_PlayingAudio": {}})");
    AudioLibrary::AddBundle("SFX_Bundle_SpecialMatchMade", {"first", "second"});
    Kind("Sprout").ItemLevel = 2;
    for (int inputs : {3, 5}) {
        Play({"######", "######"});
        Node::Create("sounds")->AddComponent<AudioManager>();
        for (int x = 1; x < inputs; ++x) Put("Seed", x, 0);
        Drop(Put("Seed", 5, 1), 0, 0);
        std::string heard;
        for (int i = 0; i < 180; ++i) {
            AudioManager::S().InFrame.Clear();
            RunFrame();
            for (Ptr<SoundClip> clip : AudioManager::S().InFrame.Items()) heard += clip->Name() + " ";
        }
        EXPECT_EQ(heard, inputs == 5 ? "second " : "");
        Leave();
    }
}

TEST_F(Merging, OutputsMergeAgain) {
    Play({"######", "######", "######"});
    for (auto [x, y] : {std::pair(0, 0), {1, 0}}) Put("Seed", x, y);
    for (auto [x, y] : {std::pair(2, 1), {3, 1}}) Put("Sprout", x, y);
    Ref<DrawnObject> third = Put("Seed", 5, 2);
    actions.clear();
    Drop(third, 2, 0);
    Wait(4);
    EXPECT_EQ(Count("Seed") + Count("Sprout"), 0);
    EXPECT_EQ(Count("Flower"), 1);
    EXPECT_NE(actions.find("MatchCombo1"), actions.npos) << actions;
    EXPECT_EQ(ChainMatchInfo::S().ChainMatchInfos.Count(), 0);
    ExpectConsistent();
}

TEST_F(Merging, APartnerThatIsGoneBeforeTheDropIsNotCounted) {
    for (int partners : {2, 3}) {
        SCOPED_TRACE(partners);
        Play({"######", "######"});
        for (int x = 0; x < partners; ++x) Put("Seed", x, 0);
        Ref<DrawnObject> held = Put("Seed", 5, 1);
        RunFrame();
        held->Select();
        held->UpdateDragOrClickTargetCell(MetaCell(partners, 0, 1, 1));
        Wait(0.5f);
        board->GetCell(0, 0)->m_occupant->DieFromNoHP();
        Wait(0.5f);
        held->Deselect();
        Wait(2);
        EXPECT_EQ(Count("Seed"), partners == 2 ? 2 : 0);
        EXPECT_EQ(Count("Sprout"), partners - 2);
        ExpectConsistent();
        Leave();
    }
}

TEST_F(Merging, DamageDoesNotStopAMergeThatHasBegun) {
    Play({"######"});
    Ref<DrawnObject> partner = Put("Seed", 0, 0), leader = Put("Seed", 5, 0);
    Put("Seed", 1, 0);
    Drop(leader, 2, 0);
    while (leader->State() != MatchStateID::Matching) RunFrame();
    EXPECT_FALSE(leader->DoDamage(1) || partner->DoDamage(1));
    Wait(2);
    EXPECT_EQ(Count("Sprout"), 1);
    ExpectConsistent();
}

TEST_F(Merging, ObjectsDroppedQuicklyMergeWhenTheLastOneLands) {
    for (bool allowsChains : {true, false})
        for (int frames : {1, 9, 20, 40}) {
            SCOPED_TRACE(std::to_string(frames) + (allowsChains ? " with chains" : ""));
            GameSettings::S().LevelForbiddenChainReactions = !allowsChains;
            Play({"#########", "#########", "#########"});
            Put("Seed", 2, 0);
            Ref<DrawnObject> second = Put("Seed", 8, 1), third = Put("Seed", 8, 0), next = Put("Spark", 0, 2);
            Drop(second, 3, 0);
            for (int i = 0; i < frames; ++i) RunFrame();
            Drop(third, 4, 0);
            MasterObjectMover::Instance().DeselectActiveObject(false);
            next->Select();
            Wait(2);
            EXPECT_EQ(Count("Seed"), 0);
            EXPECT_EQ(Count("Sprout"), 1);
            ExpectConsistent();
            Leave();
        }
}

TEST_F(Merging, ObjectsThatLandBeforeTheMergeBeginsJoinIn) {
    for (int frames : {3, 8}) {
        SCOPED_TRACE(frames);
        Play({"#########", "#########"});
        for (int x : {0, 1, 4}) Put("Seed", x, 0);
        Ref<DrawnObject> fourth = Put("Seed", 4, 1), fifth = Put("Seed", 8, 1);
        Drop(fourth, 3, 0);
        for (int i = 0; i < frames; ++i) RunFrame();
        Drop(fifth, 2, 0);
        Wait(3);
        EXPECT_EQ(Count("Sprout"), 2) << "five merge into two";
        ExpectConsistent();
        Leave();
    }
}

/// All objects passed here come from the same merge.
static Ref<DrawnObject> GivenByAMerge(Ref<DrawnObject> object) {
    object->MatchChainOriginatorGuid = object->ChainReactionDepth = 1;
    ChainMatchInfo::MasterCreatedAMatch(object);
    ChainMatchInfo::MatchOutputCreated(object);
    return object;
}

/// Not even if something else looks for one of them while it is on its way.
TEST_F(Merging, OutputsOfTheSameMergeDontMergeByThemselves) {
    for (bool allowsChains : {true, false}) {
        SCOPED_TRACE(allowsChains);
        GameSettings::S().LevelForbiddenChainReactions = !allowsChains;
        Play({"#######", "#######"});
        for (int x : {4, 5}) Put("Sprout", x, 0);
        Ref<DrawnObject> own = Put("Sprout", 5, 1);
        RunFrame();
        for (int x : {1, 2}) GivenByAMerge(Put("Sprout", x, 0));
        Ref<DrawnObject> last = GivenByAMerge(Put("Sprout", 0, 0));
        Globals::SwoopDropToMetaCell(last, MetaCell(3, 0, 1, 1), last->Position2D());
        Drop(own, 4, 1);
        Wait(3);
        EXPECT_EQ(Count("Flower"), 1);
        EXPECT_EQ(Count("Sprout"), 3);
        ExpectConsistent();
        Leave();
    }
}

TEST_F(Merging, AnObjectDroppedBesideArrivingOutputsMergesWithThemAll) {
    Play({"########", "########"});
    Ref<DrawnObject> own = Put("Sprout", 0, 1);
    RunFrame();
    for (int x : {1, 2}) {
        Ref<DrawnObject> given = GivenByAMerge(Put("Sprout", 4 * x - 1, 1));
        given->MasterCreatedByMatch = x == 1;
        Globals::SwoopDropToMetaCell(given, MetaCell(x, 0, 1, 1), given->Position2D());
    }
    Drop(own, 0, 0);
    Wait(3);
    EXPECT_EQ(Count("Flower"), 1);
    ExpectConsistent();
}

/// Even though the first one looked before the second had arrived.
TEST_F(Merging, OutputsThatMeetTheirKindMergeAsACombo) {
    Play({"########", "##### ##"});  // without 5 0, the sprout goes to 4 1, next to both outputs
    for (int x : {0, 1, 2, 3}) Put("Seed", x, 0);
    Put("Sprout", 4, 0);
    Ref<DrawnObject> last = Put("Seed", 7, 1);
    HoldOver(last, 4, 0);
    last->Deselect();  // the sprout makes room, and is still on its way when the first one looks
    Wait(4);
    EXPECT_EQ(Count("Flower"), 1);
    EXPECT_NE(actions.find("MatchCombo1"), actions.npos) << actions;
    ExpectConsistent();
}

/// Players who are waiting for five can look at them in the meantime.
TEST_F(Merging, ADropMergesAndATapDoesNot) {
    for (bool isTap : {true, false}) {
        Play({"########", "########"});
        Put("Seed", 0, 0);
        Ref<DrawnObject> held = Put("Seed", 7, 1);
        if (isTap) {
            Globals::SwoopDropToMetaCell(held, MetaCell(2, 0, 1, 1), held->Position2D());
            held->Select();  // it is on its way there
            Wait(1);
        } else {
            HoldOver(held, 2, 0);
        }
        Put("Seed", 1, 0);
        Wait(1);
        EXPECT_EQ(Count("Seed"), 3);
        held->Deselect();
        Wait(2);
        EXPECT_EQ(Count("Sprout"), isTap ? 0 : 1);
        ExpectConsistent();
        Leave();
    }
}

TEST_F(Merging, AnOutputThatThePlayerMovesNoLongerCountsAsACombo) {
    GameSettings::S().LevelForbiddenChainReactions = true;
    Play({"##########", "##########", "##########", "##########"});
    for (int x : {0, 1, 2, 3}) Put("Seed", x, 3);
    for (int x : {7, 8}) Put("Sprout", x, 0);
    Drop(Put("Seed", 4, 1), 4, 3);
    for (int i = 0; i < 300 && Count("Sprout") < 4; ++i) RunFrame();
    Ref<DrawnObject> bonus = DrawnObject::Here().DrawnObjectLists[&Kind("Sprout")].Last();
    ASSERT_EQ(bonus->State(), MatchStateID::SwoopingToCell);
    actions.clear();
    HoldOver(bonus, 9, 0);
    EXPECT_EQ(board->GetCell(8, 0)->m_occupant->State(), MatchStateID::ReservedForMatch);
    bonus->Deselect();
    Wait(3);
    EXPECT_EQ(Count("Flower"), 1);
    EXPECT_EQ(actions.find("MatchCombo"), actions.npos) << actions;
    EXPECT_EQ(ChainMatchInfo::S().ChainMatchInfos.Count(), 0);
    ExpectConsistent();
}

TEST_F(Merging, WithChainsOffOutputsOnTheirWayCanStillBeMergedWith) {
    GameSettings::S().LevelForbiddenChainReactions = true;
    Play({"######", "######"});
    for (int x : {0, 1}) Put("Seed", x, 0);
    Put("Sprout", 4, 0);
    Ref<DrawnObject> seed = Put("Seed", 5, 0), sprout = Put("Sprout", 5, 1);
    Drop(seed, 2, 0);
    HoldOver(sprout, 3, 0);
    while (Count("Sprout") < 3) RunFrame();
    sprout->Deselect();
    Wait(2);
    EXPECT_EQ(Count("Flower"), 1);
    ExpectConsistent();
}

TEST_F(Merging, ObjectsOnLandThatDiesStayAndCanHealIt) {
    enum Doing { Stands, IsTapped, IsHeld, Lands, LandsOnAnother };
    for (Doing doing : {Stands, IsTapped, IsHeld, Lands, LandsOnAnother}) {
        SCOPED_TRACE(doing);
        Play({"       #", " ###   #"});
        Ref<DrawnObject> seed = Put("Seed", doing < IsHeld ? 3 : 7, 0);
        if (doing == LandsOnAnother) {
            Put("Seed", 3, 0);
            Put("Seed", 2, 0);
            Put("Flower", 1, 0);
        }
        if (doing == IsTapped) seed->Select();
        if (doing == IsHeld) HoldOver(seed, 3, 0);
        if (doing >= Lands) Drop(seed, 3, 0);
        RunFrame();
        Ref<Cell> place = board->GetCell(3, 0);
        place->MakeDead(1);
        Wait(2);
        if (doing != LandsOnAnother) {
            EXPECT_EQ(place->m_occupant, seed);
            EXPECT_TRUE(seed->Dead());
            ExpectConsistent();
            Put("Seed", 2, 0);
            Drop(Put("Seed", 7, 1), 1, 0);
            Wait(2);
        }
        EXPECT_EQ(Count("Sprout"), 1);
        EXPECT_FALSE(place->Dead());
        ExpectConsistent();
        Leave();
    }
}

TEST_F(Merging, AnObjectLetGoBesideItsCellsCentreGoesBackThere) {
    Play({"##", "##"});
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    RunFrame();
    seed->Select();
    seed->SetRootPosition(seed->Position2D() + Vector2{0.2f, 0.1f});  // like a finger
    seed->Deselect();
    Wait(1);
    EXPECT_EQ(seed->Position2D(), seed->Footprint().Center);
    ExpectConsistent();
}

TEST_F(Merging, AnObjectPutBackOnItsCellMergesThere) {
    Play({"###"});
    for (int x : {0, 1, 2}) Put("Seed", x, 0);  // as the magnet leaves them
    RunFrame();
    Ref<DrawnObject> middle = board->GetCell(1, 0)->m_occupant;
    middle->Select();
    middle->SetRootPosition(middle->Position2D() + Vector2{0.2f, 0.1f});
    middle->Deselect();
    Wait(2);
    EXPECT_EQ(Count("Sprout"), 1);
    ExpectConsistent();
}

TEST_F(Merging, AnObjectMakesRoomOrTheDroppedOneGoesBack) {
    Play({"####", "####"});
    Ref<DrawnObject> seed = Put("Seed", 0, 0), sprout = Put("Sprout", 3, 1);
    Drop(seed, 3, 1);
    Wait(2);
    EXPECT_EQ(board->GetCell(3, 1)->m_occupant, seed);
    EXPECT_NE(sprout->Footprint(), seed->Footprint());
    ExpectConsistent();

    Kind("Sprout").Draggable = false;
    Drop(seed, sprout->Footprint().m_xCellIndexLowerLeft, sprout->Footprint().m_yCellIndexLowerLeft);
    Wait(2);
    EXPECT_FALSE(sprout->Footprint() == seed->Footprint()) << "objects that can't be moved stay";
    ExpectConsistent();
}

/// Even if the only free place overlaps its old one.
TEST_F(Merging, AnObjectThatGoesBackMergesOnlyWithWhatIsThere) {
    Kind("Seed").HeightInTiles = 2;
    Play({"##", "##", "##", " #", "##", "##"});
    auto put = [](int x, int y) { return Kind("Seed").CreateInMetaCell(MetaCell(x, y, 1, 2)); };
    Ref<DrawnObject> held = put(1, 4), far = put(0, 0);
    put(0, 4);
    put(1, 2);
    Put("Flower", 1, 1);
    RunFrame();
    held->Select();
    held->FollowPlayerTo(MetaCell(1, 3, 1, 2));  // they would merge
    held->FollowPlayerTo(MetaCell(1, 0, 1, 2));  // here, too
    Kind("Flower").Draggable = false;            // but it no longer makes room
    held->Deselect();
    Wait(3);
    EXPECT_TRUE(far);
    EXPECT_EQ(Count("Seed"), 1);
    EXPECT_EQ(Count("Sprout"), 1);
    ExpectConsistent();
}

/// Whatever lights up merges, even if a large thing is dropped over only a part of it, and something else.
TEST_F(Merging, ALargeObjectMergesWithThoseItCovers) {
    Kind("Seed").HeightInTiles = 2;
    Play({"##", "##", "##", " #", "##", "##"});
    auto put = [](int x, int y) { return Kind("Seed").CreateInMetaCell(MetaCell(x, y, 1, 2)); };
    Ref<DrawnObject> held = put(1, 4), near = put(0, 0), far = put(0, 4), below = put(1, 2);
    Put("Flower", 1, 1);
    held->Select();
    held->FollowPlayerTo(MetaCell(1, 1, 1, 2));
    Wait(1);
    EXPECT_EQ(held->MatchPartners().Count(), 2) << "they are highlighted";
    held->Deselect();
    Wait(3);
    EXPECT_TRUE(!near && !below && far);
    EXPECT_EQ(Count("Sprout"), 1);
    EXPECT_EQ(Count("Flower"), 1);
    ExpectConsistent();
}

TEST_F(Merging, AnObjectThatMadeRoomMergesWithTheOneDropped) {
    Play({"###  #"});
    Put("Seed", 0, 0);
    Put("Seed", 2, 0);
    Drop(Put("Seed", 5, 0), 0, 0);
    Wait(2);
    EXPECT_EQ(Count("Seed"), 0);
    EXPECT_EQ(Count("Sprout"), 1);
    ExpectConsistent();
}

TEST_F(Merging, AHeldObjectLandsOnACellThatBecameFreeBelowIt) {
    for (bool wasDead : {true, false}) {
        SCOPED_TRACE(wasDead);
        Put("Highlight_Red1x1.node", R"({"name": "Red"})");
        Kind("Flower").Draggable = false;
        Play({"####", "####"});
        Ref<DrawnObject> seed = Put("Seed", 0, 0), flower = wasDead ? nullptr : Put("Flower", 3, 1);
        Ref<Cell> place = board->GetCell(3, 1);
        if (wasDead) place->MakeDead(1);
        HoldOver(seed, 3, 1);
        EXPECT_TRUE(place->HighlightedRed());
        if (wasDead)
            place->TryInstantHeal();
        else
            flower->DestroyDrawnObject();
        Wait(1);
        seed->Deselect();
        Wait(1);
        EXPECT_EQ(place->m_occupant, seed);
        EXPECT_FALSE(place->HighlightedRed());
        ExpectConsistent();
        Leave();
    }
}

TEST_F(Merging, AnObjectThatDiesWhileHeldLeavesNoMark) {
    Put("Highlight_Red1x1.node", R"({"name": "Red"})");
    Play({"####", "###1"});
    Ref<DrawnObject> seed = Put("Seed", 0, 0);
    HoldOver(seed, 3, 0);
    EXPECT_TRUE(board->GetCell(3, 0)->HighlightedRed());
    seed->DieFromNoHP();
    Wait(1);
    EXPECT_FALSE(board->GetCell(3, 0)->HighlightedRed());
}

TEST_F(Merging, AnObjectDroppedOnAnImmovableOneLandsBesideIt) {
    Kind("Flower").Draggable = false;
    Play({"########", "########", "########"});
    Put("Flower", 6, 1);
    Ref<DrawnObject> seed = Put("Seed", 0, 1);
    HoldOver(seed, 6, 1);
    seed->Deselect();
    Wait(2);
    EXPECT_NEAR(seed->Footprint().GetCellSeparationInCellRings(MetaCell(6, 1, 1, 1)), 1, 0.01f);
    ExpectConsistent();
}

TEST_F(Merging, AnObjectThatCantBeReplacedStays) {
    Kind("Flower").WidthInTiles = 2;
    Play({"####"});
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    RunFrame();
    EXPECT_FALSE(seed->DestroyAndReplaceWith(&Kind("Flower"), false));
    EXPECT_EQ(board->GetCell(1, 0)->m_occupant, seed);
    ExpectConsistent();
}

TEST_F(Merging, AnObjectRegisteredOnTheWrongCellIsFound) {
    Play({"####"});
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    EXPECT_EQ(BoardFaults(), "");
    board->GetCell(1, 0)->m_occupant = nullptr;
    board->GetCell(2, 0)->m_occupant = seed;
    EXPECT_NE(BoardFaults(), "");
}

TEST_F(Merging, PickingACarriedObjectFindsItsCarrier) {
    Play({"####", "####"});
    Ref<Node> eye = Node::Create("Camera");
    eye->AddComponent<Camera>()->SetMain(true);
    eye->SetPosition({board->CenterX(), board->CenterY(), -10});
    Ref<DrawnObject> carrier = Put("Flower", 0, 0), carried = Put("Seed", 3, 1);
    RunFrame();
    Vector2 pixels = Camera::Main()->WorldToScreen(carried->Position2D());
    auto picked = [&] { return Globals::GetObjectUnderScreenPoint(int(pixels.x), int(pixels.y)); };
    EXPECT_EQ(picked(), carried);
    carried->m_root->SetParent(carrier->m_root);
    EXPECT_EQ(picked(), carrier);
}

TEST_F(Merging, AFullBoardKeepsLootInOrbs) {
    Play({"###", "###"});
    for (int x = 0; x < 3; ++x) Put(x == 1 ? "Sprout" : "Flower", x, 0);
    Put("Sprout", 0, 1);
    RunFrame();
    Ref<DrawnObject> held =
        DrawnObject::CreateAtPointAndSwoopToFreeCell("Seed", {1, 1}, CreateReason::Harvest);
    EXPECT_EQ(held->Definition->PrefabName, "Loot_Orb_1_Root");
    EXPECT_EQ(DrawnObject::CreateAtPointAndSwoopToFreeCell("Flower", {1, 1}, CreateReason::Harvest, held),
              held);
    board->LevelEggPrefabNames.Add("Sprout");
    DrawnObject::CreateAtPointAndSwoopToFreeCell("LEVEL_EGG", {1, 1}, CreateReason::Harvest, held);
    EXPECT_EQ(held->CustomLootBundle()->PrefabLoot.Items(),
              (std::vector<std::string>{"Seed", "Flower", "Sprout"}));
    Wait(2);
    ExpectConsistent();
}

TEST_F(Merging, ARecipeWithoutAValidOutputReturnsTheInputs) {
    Play({"######", "######", "######", "######", "######"});
    Combine("Seed", "Root");  // a template, but not a kind of object
    Combine("Sprout", "Nothing");
    for (auto [input, y] : {std::pair("Seed", 0), {"Sprout", 4}}) {
        for (int x = 0; x < 2; ++x) Put(input, x, y);
        Drop(Put(input, 5, y), 2, y);
        Wait(1.2f);
        EXPECT_EQ(Count(input), 1) << "the first of the chain waits for an object that it can create";
        Wait(2);
        EXPECT_EQ(Count(input), 3);
        ExpectConsistent();
    }
}

TEST_F(Merging, AChestIsPaidForOnce) {
    Play({"##"});
    level->Data.IsAHomeArea = true;
    Kind("Seed").TapBehavior = std::make_unique<OnTapBehaviorDefinition>();
    Kind("Seed").TapBehavior->OnTapGemCost = 7;
    Ref<DrawnObject> chest = Put("Seed", 0, 0);
    RunFrame();
    for (auto [gems, left] : {std::pair(6, 6), {20, 13}, {13, 13}}) {
        Currencies::SetCurrencyAmount(CurrencyID::Premium, gems);
        chest->TapPaymentConfirmed();
        EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), left);
    }
    EXPECT_TRUE(chest->WasUnlockedWithGems());
}

TEST_F(Merging, AFilterThatRemovesItselfLeavesTheOthersActive) {
    Play({"##"});
    Ref<DrawnObject> seed = Put("Seed", 0, 0);
    auto& filters = Game::S().OnSelectFilters;
    filters.Add({listener.Get(), [&](Ref<DrawnObject>) {
                     filters.RemoveAt(0);
                     return false;
                 }});
    filters.Add({listener.Get(), [](Ref<DrawnObject>) { return true; }});
    EXPECT_FALSE(seed->TrySelect());
    EXPECT_EQ(filters.Count(), 1);
}

TEST_F(Merging, WithoutDeadLandTappingPreciousLifeAsksFirst) {
    Play({"##"});
    level->ID = "Level_Home";
    Put("NGUI_InWorld_Confirmation.node", R"({"name": "Confirmation"})");
    Ref<Node> signs = AddSigns(board);
    Kind("Seed").ConfirmOnTap = ConfirmOnTapStrength::Needless;
    Ref<DrawnObject> seed = Put("Seed", 0, 0);
    RunFrame();
    seed->Tapped();
    ASSERT_EQ(signs->Children().Count(), 1);
    DestroyNow(signs->Children()[0]);
    board->GetCell(1, 0)->MakeDead(1);
    seed->Tapped();
    EXPECT_EQ(signs->Children().Count(), 0);
}

TEST_F(Merging, ATapElsewhereDoesNotConfirm) {
    Play({"##"});
    Put("NGUI_InWorld_Confirmation.node", R"({"name": "Confirmation"})");
    Ref<Node> signs = AddSigns(board);
    Kind("Seed").ConfirmOnTap = ConfirmOnTapStrength::xx;
    Ref<DrawnObject> seed = Put("Seed", 0, 0);
    RunFrame();
    seed->Tapped();
    EXPECT_EQ(signs->Children().Count(), 1);
    for (int frame = 0; frame < 30; ++frame) RunFrame();  // not a double tap
    for (bool isDown : {false, true, false}) {
        inject::Mouse({5, 5}, isDown);
        RunFrame();
    }
    EXPECT_EQ(signs->Children().Count(), 0);
    seed->Tapped();
    EXPECT_EQ(signs->Children().Count(), 1);
    seed->busyMode = true;
    RunFrame();
    EXPECT_EQ(signs->Children().Count(), 0) << "there is nothing left to confirm";
}
