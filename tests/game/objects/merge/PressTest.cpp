#include <fmt/format.h>

#include "board/input/InputManager.h"
#include "core/app/DEBUG.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/drawing/TextMesh.h"
#include "engine/input/Input.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiTouchBox.h"
#include "fx/FloatingText.h"
#include "fx/motion/Component_AnimationEvent.h"
#include "loot/LootOrb.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/infobar/Component_ObjectInfoBar.h"
#include "objects/merge/ObjectAnim.h"
#include "popups/PopupManager.h"
#include "popups/UIPanelManager.h"
#include "tests/game/creatures/Creatures.h"

namespace {
/// A board under a camera, and a finger.
struct Presses : Creatures {
    void Play(const std::vector<std::string>& rows, bool isCamp = false) {
        Node::Create("Game")->AddComponent<Game>();
        Ref<Node> node = Node::CreateInactive("Camera");
        camera = node->AddComponent<Camera>();
        camera->SetMain(true);
        node->AddComponent<CameraManager>()->isLocked = true;
        node->SetActive(true);
        Creatures::Play(rows, isCamp);
        camera->SetSize(6);
        node->SetPosition({board->CenterX(), board->CenterY(), -10});
        RunFrame();
    }
    void Hold(const Ref<DrawnObject>& object, bool isDown = true, Vector2 way = {}) {
        inject::Mouse(camera->WorldToScreen({object->Position2D(), 0}) + Vector3(way), isDown);
        for (int frame = 0; frame < 3; ++frame) RunFrame();
    }
    void Tap(const Ref<DrawnObject>& object) {
        for (bool isDown : {true, false}) Hold(object, isDown);
    }
    /// Drags it to another column of the first row.
    void Drag(const Ref<DrawnObject>& object, int column) {
        Vector2 from = Vector2(camera->WorldToScreen({object->Position2D(), 0})),
                to = Vector2(camera->WorldToScreen({board->GetCell(column, 0)->Center(), 0}));
        for (float share : {0.f, 0.05f, 0.1f, 0.5f, 1.f}) {
            inject::Mouse(from + (to - from) * share, true);
            RunFrame();
        }
        inject::Mouse(to, false);
        Wait(1);
    }
    Ref<Camera> camera;
};
}  // namespace

TEST_F(Presses, ASecondTapSelectsAnotherObjectOrSwapsPlaces) {
    using Switches = MasterObjectMover::Switches;
    for (bool swaps : {false, true}) {
        Static<Switches>() = {.AllowTapTapToSwapObjects = swaps,
                              .MouseDownOnNewObjectAlwaysSelectsNewObject = !swaps};
        Play({"######"});
        Ref<DrawnObject> seed = Put("Seed", 1, 0), flower = Put("Flower", 4, 0);
        Tap(seed);
        ASSERT_EQ(MasterObjectMover::Instance().ActiveObject(), seed);
        Tap(flower);
        EXPECT_EQ(MasterObjectMover::Instance().ActiveObject(), swaps ? nullptr : flower);
        Wait(2);
        EXPECT_EQ(board->GetCell(4, 0)->m_occupant, swaps ? seed : flower);
        EXPECT_EQ(board->GetCell(1, 0)->m_occupant, swaps ? flower : seed);
        ExpectConsistent();
        Leave();
    }
}

TEST_F(Presses, ADropCountsWhereTheFingerLeftHoweverQuickTheDrag) {
    for (int frames : {60, 4, 2, 1})
        for (bool isAtSea : {false, true}) {
            SCOPED_TRACE(fmt::format("{} frames, at sea {}", frames, isAtSea));
            Play({"######"});
            int half = isAtSea ? 4 : 2, end = isAtSea ? 5 : 4;
            Ref<DrawnObject> seed = Put("Seed", 0, 0), passed = Put("Sprout", half, 0);
            Vector2 from = Vector2(camera->WorldToScreen({seed->Position2D(), 0}));
            Vector2 way = Vector2(camera->WorldToScreen({board->GetCell(4, 0)->Center(), 0})) - from;
            if (isAtSea) way = way * 2;
            inject::Mouse(from, true);
            RunFrame();
            for (int frame = 1; frame <= frames; ++frame) {
                inject::Mouse(from + way * (float(frame) / float(frames)), frame < frames);
                RunFrame();
            }
            Wait(2);
            EXPECT_EQ(board->GetCell(end, 0)->m_occupant, seed);
            EXPECT_EQ(board->GetCell(half, 0)->m_occupant, passed);
            EXPECT_FALSE(MasterObjectMover::Instance().ActiveObject());
            ExpectConsistent();
            Leave();
        }
}

TEST_F(Presses, ADropOverTheInterfaceOrAWindowCountsWhereTheObjectWas) {
    for (bool isBelowWindow : {false, true}) {
        SCOPED_TRACE(isBelowWindow);
        Play({"######"});
        Ref<DrawnObject> seed = Put("Seed", 0, 0);
        auto goTo = [&](int x, bool isDown) {
            inject::Mouse(camera->WorldToScreen({board->GetCell(x, 0)->Center(), 0}), isDown);
            for (int frame = 0; frame < 3; ++frame) RunFrame();
        };
        Hold(seed);
        goTo(2, true);
        ASSERT_TRUE(MasterObjectMover::Instance().IsDraggingObject());
        Ref<Node> panel = Node::Create("Panel", board->GetNode());
        if (isBelowWindow) {
            level->ActivePausers.Add(camera);
        } else {
            panel->SetPosition(board->GetCell(4, 0)->Center());
            panel->AddComponent<UiTouchBox>()->SetRect({-0.5f, -0.5f, 1, 1});
            panel->AddComponent<UiButton>();
        }
        goTo(4, false);
        EXPECT_EQ(MasterObjectMover::Instance().IsDraggingObject(), isBelowWindow);
        level->ActivePausers.Clear();
        goTo(5, false);
        Wait(1);
        EXPECT_EQ(board->GetCell(2, 0)->m_occupant, seed);
        ExpectConsistent();
        Leave();
    }
}

TEST_F(Presses, AWindowOpensOnceADraggedObjectIsWhereTheFingerLeftIt) {
    for (std::string name : {"Window", "ScreenBackdrop", "LoadingGIF"})
        SmallBoard::Put(name + ".node", R"({"name": "View", "UiWidget": {}, "LoadingPanel": {}})");
    Game::S().IsDataLoaded = true;  // otherwise a window doesn't stop the board
    for (bool isMouse : {true, false}) {
        SCOPED_TRACE(isMouse);
        Play({"######"});
        Ref<Node> screen = Node::Create("Screen", board->GetNode());
        screen->AddComponent<UIPanelManager>()->ModalPanel = screen;
        screen->AddComponent<PopupManager>();
        Ref<DrawnObject> seed = Put("Seed", 0, 0);
        auto goTo = [&](int x, TouchPhase phase) {
            Vector2 place = Vector2(camera->WorldToScreen({board->GetCell(x, 0)->Center(), 0}));
            isMouse ? inject::Mouse(place, phase != TouchPhase::Ended) : inject::Touch(1, place, phase);
            RunFrame();
        };
        goTo(0, TouchPhase::Began);
        goTo(2, TouchPhase::Moved);
        PopupManager::Show("Window");
        for (int frame = 0; frame < 3; ++frame) goTo(2, TouchPhase::Moved);
        EXPECT_FALSE(PopupManager::GetCurrentTransition());
        goTo(4, TouchPhase::Ended);
        RunFrame();
        EXPECT_TRUE(PopupManager::GetCurrentTransition());
        EXPECT_EQ(board->GetCell(4, 0)->m_occupant, seed);
        EXPECT_FALSE(MasterObjectMover::Instance().IsDraggingObject());
        PopupManager::SceneExitCleanup();
        Leave();
    }
}

TEST_F(Presses, AfterAScrollEndsOverAButtonTapsElsewhereCountAtOnce) {
    Play({"######"});
    camera->GetComponent<CameraManager>()->isLocked = false;
    Kind("Flower").Draggable = false;
    Ref<DrawnObject> flower = Put("Flower", 3, 0), seed = Put("Seed", 1, 0);
    Ref<Node> panel = Node::Create("Panel", camera->GetNode());
    panel->SetLocalPosition({4, 0, 10});
    panel->AddComponent<UiTouchBox>()->SetRect({-0.5f, -0.5f, 1, 1});
    panel->AddComponent<UiButton>();
    Hold(flower);
    Vector2 button = Vector2(camera->WorldToScreen(panel->Position()));
    for (bool isDown : {true, true, false}) {
        inject::Mouse(button, isDown);
        RunFrame();
    }
    Wait(1);
    Tap(seed);
    EXPECT_EQ(MasterObjectMover::Instance().ActiveObject(), seed);
}

TEST_F(Presses, ABubbleHeldBackByTheInterfaceIsNotFlungAway) {
    for (bool comesOut : {false, true}) {
        SCOPED_TRACE(comesOut);
        Play({"##########"});
        Vector2 start = board->GetCell(0, 0)->Center(), cell = board->GetCell(1, 0)->Center() - start;
        Ref<DrawnObject> bubble = LootOrb::Create("Seed", CreateReason::Default);
        bubble->SetRootPosition(start);
        Ref<Node> panel = Node::Create("Panel", board->GetNode());
        panel->SetPosition(start + cell * 4);
        panel->AddComponent<UiTouchBox>()->SetRect({-1, -1, 2, 2});
        panel->AddComponent<UiButton>();
        Wait(1);
        auto goTo = [&](float column, bool isDown = true) {
            inject::Mouse(camera->WorldToScreen(start + cell * column), isDown);
            RunFrame();
        };
        for (float column : {0.f, 1.f, 2.f, 4.f, 4.f, 4.f, 4.f}) goTo(column);
        float end = 4, place = bubble->X();
        while (comesOut && bubble->X() == place) goTo(end += 0.1f);
        place = bubble->X();
        goTo(end, false);
        Wait(2);
        EXPECT_NEAR(bubble->X(), place, 0.5f);
        Leave();
    }
}

TEST_F(Presses, ABubbleHeldBackByASecondFingerOrAWindowIsNotFlungAway) {
    for (bool isWindow : {true, false}) {
        SCOPED_TRACE(isWindow);
        Play({"##########"});
        Vector2 start = board->GetCell(0, 0)->Center(), cell = board->GetCell(1, 0)->Center() - start;
        Ref<DrawnObject> bubble = LootOrb::Create("Seed", CreateReason::Default);
        bubble->SetRootPosition(start);
        Wait(1);
        auto goTo = [&](float column, TouchPhase phase) {
            inject::Touch(1, camera->WorldToScreen(start + cell * column), phase);
            RunFrame();
        };
        goTo(0, TouchPhase::Began);
        for (float column : {1.f, 2.f, 3.f}) goTo(column, TouchPhase::Moved);
        float place = bubble->X();
        if (isWindow)
            level->ActivePausers.Add(camera);
        else
            inject::Touch(2, {10, 10}, TouchPhase::Began);
        for (float column : {3.f, 3.2f, 3.4f, 3.6f, 3.8f, 4.f, 4.f}) goTo(column, TouchPhase::Moved);
        level->ActivePausers.Clear();
        goTo(4, TouchPhase::Ended);
        inject::Touch(2, {10, 10}, TouchPhase::Ended);
        Wait(2);
        EXPECT_FALSE(MasterObjectMover::Instance().IsDraggingObject());
        EXPECT_NEAR(bubble->X(), place, 1.5f);
        Leave();
    }
}

TEST_F(Presses, AnObjectHeldOverOrBesideAPairCanBecomeAnOrnament) {
    for (int column : {3, 4}) {
        SCOPED_TRACE(column);
        Play({"######"});
        Ref<DrawnObject> seed = Put("Seed", 0, 0);
        for (int other : {4, 5}) Put("Seed", other, 0);
        Hold(seed);
        seed->FollowPlayerTo(MetaCell(column, 0, 1, 1));
        Wait(1);
        ASSERT_EQ(seed->MatchPartners().Count(), 2);
        seed->SetInactivation();
        Wait(2);
        EXPECT_EQ(board->GetCell(3, 0)->m_occupant, seed) << "it doesn't merge when it is released";
        ExpectConsistent();
        Leave();
    }
}

TEST_F(Presses, AnObjectPressedAsAWindowOpensIsNotDropped) {
    Play({"######"});
    for (int x : {0, 1, 2}) Put("Seed", x, 0);  // they may be waiting for five
    Ref<DrawnObject> seed = board->GetCell(1, 0)->m_occupant;
    Hold(seed);
    level->ActivePausers.Add(camera);
    Hold(seed, false);
    inject::Mouse(camera->WorldToScreen({board->GetCell(5, 0)->Center(), 0}), false);
    RunFrame();
    level->ActivePausers.Clear();
    Wait(3);
    for (int x : {0, 1, 2}) EXPECT_TRUE(board->GetCell(x, 0)->m_occupant) << x;
}

TEST_F(Presses, AtTheEdgeOfTheScreenTheyScrollUnlessTheViewIsLocked) {
    for (bool isHeld : {true, false}) {
        Play({"######"});
        DEBUG::S().CameraBoundsUnlocked = true;
        Ref<CameraManager> view = CameraManager::Instance();
        view->isLocked = isHeld;
        bool isTold = false;  // whether it is announced as held
        view->OnHeldBack.Add({view, [&] { isTold = true; }});
        Ref<DrawnObject> seed = Put("Seed", 1, 0);
        RunFrame();
        float toEdge = seed->Position2D().x - camera->ScreenToWorld({1, 0, 0}).x;
        camera->GetNode()->SetPosition(camera->GetNode()->Position() + Vector3(toEdge, 0, 0));
        Drag(seed, 4);
        EXPECT_EQ(board->GetCell(4, 0)->m_occupant == seed, isHeld);
        EXPECT_FALSE(isTold);
    }
}

TEST_F(Presses, DraggingASelectedObjectStopsTheViewFromMovingAway) {
    Play({"######"});
    Ref<CameraManager> view = CameraManager::Instance();
    view->isLocked = false;
    Ref<DrawnObject> seed = Put("Seed", 1, 0), bought = Put("Flower", 4, 0);
    Tap(seed);
    view->SetFollowTarget(bought, false);
    RunFrame();
    Drag(seed, 2);
    EXPECT_EQ(board->GetCell(2, 0)->m_occupant, seed);
    EXPECT_TRUE(view->IsIdle());
}

TEST_F(Presses, TheViewDoesNotMoveByItselfUntilTheyEnd) {
    Play({"######"});
    Ref<CameraManager> view = CameraManager::Instance();
    view->isLocked = false;
    Ref<DrawnObject> seed = Put("Seed", 1, 0), given = Put("Flower", 5, 0);
    Hold(seed);
    view->SwoopTo(given->X(), given->Y());
    Hold(seed, true, {60, 0});
    ASSERT_TRUE(MasterObjectMover::Instance().IsDraggingObject());
    EXPECT_TRUE(view->IsIdle()) << "a moving camera would return there later";
    Vector2 place;
    // As long as the seed is held, the view is a little beyond its border.
    auto scrollOver = [&] {
        place = view->Position2D();
        view->bounds = {{place.x - 9, place.y + 0.3f, -1}, {place.x + 9, place.y + 9, 1}};
    };
    scrollOver();
    view->SetFollowTarget(given, true);
    Wait(0.5);
    EXPECT_NEAR(view->Position().x, place.x, 0.1f);
    scrollOver();
    Hold(seed, false);
    Wait(0.5);
    EXPECT_GT(view->Position().x, place.x + 1);
}

TEST_F(Presses, ASignTakesTapsButADragMovesTheObjectBehindIt) {
    static int taps = 0;
    CustomCalls::Register("Read", [](Ref<DrawnObject>, CallDetails) { return ++taps > 0; });
    Add<MatchObjectDefinition>("Sign", "DrawnObject");
    Kind("Sign").Draggable = Kind("Sign").RequiresCellPlacement = false;
    Kind("Sign").IsUIKindOfObject = true;
    Kind("Sign").InterceptTapFunc = "Read";
    Play({"######"});
    CameraManager::Instance()->isLocked = false;
    Ref<DrawnObject> seed = Put("Seed", 1, 0), sign = DrawnObject::Create("Sign", CreateReason::Default);
    RunFrame();
    sign->m_root->SetPosition({seed->Position2D(), -9});
    taps = 0;
    Tap(sign);
    EXPECT_EQ(taps, 1);
    Vector3 view = camera->GetNode()->Position();
    Drag(seed, 4);
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(board->GetCell(4, 0)->m_occupant, seed);
    EXPECT_EQ(camera->GetNode()->Position(), view);
}

TEST_F(Presses, ASignNearTheEdgeOfTheScreenIsVisibleFromItsFirstFrame) {
    Play({"######"});
    DEBUG::S().CameraBoundsUnlocked = true;
    Put("NGUI_InWorld_Confirmation.node", R"({"name": "Confirmation", "UiSprite": {"size": [100, 100]}})");
    Kind("Seed").ConfirmOnTap = ConfirmOnTapStrength::xx;
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    Vector2 seen = seed->Position2D();
    camera->GetNode()->SetPosition({seen.x, seen.y - 5, -10});
    seed->Tapped();
    Ref<Node> sign = Board::InWorldUIRoot()->Children()[0];
    Vector3 first = sign->Position();
    EXPECT_LT(first.y, seen.y);
    for (int frame = 0; frame < 3; ++frame) RunFrame();
    EXPECT_EQ(sign->Position(), first);
}

TEST_F(Presses, APressThatBeganOnTheInterfaceNeverReachesTheBoard) {
    UiIntent::SetSecondsToSee(PopupManager::k_secondsOfADoubleTap);
    Play({"######"});
    Ref<DrawnObject> covered = Put("Seed", 1, 0), free = Put("Seed", 4, 0);
    Ref<Node> panel = Node::Create("Panel");
    panel->SetPosition(covered->Position2D());
    panel->AddComponent<UiTouchBox>()->SetRect({-0.5f, -0.5f, 1, 1});
    panel->AddComponent<UiButton>();
    auto chosen = [] { return MasterObjectMover::Instance().ActiveObject(); };
    Wait(1);
    Hold(covered);
    Hold(free);
    EXPECT_FALSE(chosen()) << "it was pulled out of the panel";
    Hold(free, false);
    Tap(covered);
    panel->SetActive(false);
    Tap(covered);
    EXPECT_FALSE(chosen()) << "it was the second tap of a double tap whose first one closed the panel";
    for (int taps = 0; taps < 4 && !chosen(); ++taps) Tap(covered);
    EXPECT_EQ(chosen(), covered) << "continued taps are meant for the board";
}

TEST_F(Presses, APressThatBeganOnTheBoardStaysThereIfTheStripOpensUnderIt) {
    static int taps = 0;
    CustomCalls::Register("Count", [](Ref<DrawnObject>, CallDetails) { return ++taps > 0; });
    Kind("Seed").InterceptTapFunc = "Count";
    Play({"######"});
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    Ref<Node> strip = Node::Create("Strip");
    strip->SetPosition(seed->Position2D());
    strip->AddComponent<UiTouchBox>()->SetRect({-4, -1, 8, 2});
    strip->AddComponent<UiButton>();
    strip->AddComponent<Component_ObjectInfoBar>();
    auto press = [&] {
        for (bool isUnfolded : {false, true}) {
            strip->SetActive(isUnfolded);
            Hold(seed);
        }
    };
    taps = 0;
    press();
    Hold(seed, false);
    EXPECT_EQ(taps, 1);
    press();
    Vector2 there = Vector2(camera->WorldToScreen({board->GetCell(3, 0)->Center(), 0}));
    for (bool isDown : {true, true, false}) {
        inject::Mouse(there, isDown);
        RunFrame();
    }
    Wait(1);
    EXPECT_EQ(board->GetCell(3, 0)->m_occupant, seed);
}

TEST_F(Presses, ASecondFingerNeitherTapsNorTakesOverTheFirstOnesObject) {
    static int taps = 0;
    CustomCalls::Register("CountTaps", [](Ref<DrawnObject>, CallDetails) { return ++taps > 0; });
    Kind("Seed").InterceptTapFunc = "CountTaps";
    struct Case {
        bool isDragged;  // when the second finger comes
        int lifted;      // the first one to be lifted
        int end;         // where the thing is afterwards
    };
    for (Case each : {Case{false, 0, 0}, {false, 1, 0}, {true, 0, 2}, {true, 1, 3}}) {
        SCOPED_TRACE(fmt::format("dragged {}, finger {} goes first", each.isDragged, each.lifted));
        Play({"######"});
        Ref<DrawnObject> seed = Put("Seed", 0, 0), other = Put("Sprout", 5, 0);
        taps = 0;
        auto touch = [&](int finger, int x, TouchPhase phase) {
            inject::Touch(finger, Vector2(camera->WorldToScreen({board->GetCell(x, 0)->Center(), 0})), phase);
            for (int frame = 0; frame < 2; ++frame) RunFrame();
        };
        int place = each.isDragged ? 2 : 0;
        touch(0, 0, TouchPhase::Began);
        if (each.isDragged) touch(0, place, TouchPhase::Moved);
        touch(1, 5, TouchPhase::Began);
        touch(each.lifted, each.lifted ? 5 : place, TouchPhase::Ended);
        touch(1 - each.lifted, each.lifted ? 3 : 4, TouchPhase::Moved);
        touch(1 - each.lifted, each.lifted ? 3 : 4, TouchPhase::Ended);
        Wait(2);
        EXPECT_EQ(board->GetCell(each.end, 0)->m_occupant, seed);
        EXPECT_EQ(board->GetCell(5, 0)->m_occupant, other);
        EXPECT_EQ(taps, 0);
        ExpectConsistent();
        Leave();
    }
}

TEST_F(Presses, APressThatEndedUnseenIsNotContinuedByTheNext) {
    Kind("Flower").Draggable = false;
    for (bool isDragged : {false, true}) {
        SCOPED_TRACE(isDragged);
        Play({"######"}, true);
        int place = isDragged ? 2 : 0;
        Ref<DrawnObject> thing = Put(isDragged ? "Seed" : "Flower", 0, 0);
        auto goTo = [&](int x, bool isDown) {
            inject::Mouse(camera->WorldToScreen({board->GetCell(x, 0)->Center(), 0}), isDown);
            for (int frame = 0; frame < 2; ++frame) RunFrame();
        };
        LogCapture log;  // without the table of tips
        Hold(thing);
        goTo(place, true);
        level->ActivePausers.Add(camera);
        goTo(place, false);
        // A tip closes when the board is pressed.
        InputManager::S().OnBoardPressed.Add({camera, [this] { level->ActivePausers.Clear(); }});
        for (bool isDown : {true, false}) goTo(4, isDown);
        Wait(1);
        EXPECT_EQ(board->GetCell(place, 0)->m_occupant, thing);
        EXPECT_FALSE(log.Has("Tip_ImmovableObjects"));
        ExpectConsistent();
        Leave();
    }
}

TEST_F(Presses, TwoTapsAreADoubleTapOnlyWithNothingInBetween) {
    static std::string heard;
    CustomCalls::Register("Hear", [](Ref<DrawnObject>, CallDetails details) {
        heard += EnumText(details.input) + " ";
        return true;
    });
    Kind("Seed").InterceptTapFunc = "Hear";
    Play({"######"});
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    for (auto [seconds, input] :
         {std::pair(0.f, "Tap "), {0.f, "DoubleTap "}, {1.f, "Tap "}, {1.f, ""}, {1.f, "Tap "}}) {
        Wait(seconds);
        heard.clear();
        Tap(seed);
        EXPECT_EQ(heard, input);
    }
    Ref<DrawnObject> other = Put("Seed", 4, 0);
    heard.clear();
    Tap(other);
    Hold(other);
    for (bool isDown : {true, false}) Hold(other, isDown, {12, 0});
    Tap(other);
    EXPECT_EQ(heard, "Tap Tap ") << "it was dragged in between";
}

TEST_F(Presses, APressOnAZomblinCanSendTheSelectedDragon) {
    for (bool selectsAtOnce : {true, false}) {
        Static<MasterObjectMover::Switches>().MouseDownOnNewObjectAlwaysSelectsNewObject = selectsAtOnce;
        Play({"######"});
        Ref<Monster> dragon = NewDragon(1, 0);
        Ref<DrawnObject> zomblin = Put("Zomblin", 4, 0);
        Tap(dragon);
        ASSERT_EQ(MasterObjectMover::Instance().ActiveObject(), dragon);
        Hold(zomblin);
        EXPECT_EQ(dragon->MonsterState == MonsterStateID::Attack, !selectsAtOnce);
        EXPECT_EQ(MasterObjectMover::Instance().ActiveObject(), selectsAtOnce ? zomblin : nullptr);
        Hold(zomblin, false);
        Leave();
    }
    Play({"######"});
    Ref<Monster> dragon = NewDragon(1, 0);
    Ref<DrawnObject> seed = Put("Seed", 4, 0);
    Tap(dragon);
    Hold(seed);
    EXPECT_EQ(MasterObjectMover::Instance().ActiveObject(), dragon);
    Hold(seed, false);
    EXPECT_FALSE(MasterObjectMover::Instance().ActiveObject());
    EXPECT_EQ(dragon->State(), MatchStateID::SwoopingToOffGridLocation) << "it flies to other objects";
}

TEST_F(Presses, APressOnAnObjectWithFarmWorkGoesToThatWork) {
    Kind("Seed").Event_WorkCompleteFunction = "Yield";
    Kind("Seed").NumTaps = {1, 1};
    Play({"######"});
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    RunFrame();
    auto work = seed->AddComponent<Component_VezWorkerBar>();
    RunFrame();
    work->Status = WorkStatus::Complete;
    actions.clear();
    seed->unselectableStatus = 1;
    seed->unSelectable = true;
    Hold(seed);
    EXPECT_EQ(actions, "Work1 ") << "only once";
    EXPECT_FALSE(MasterObjectMover::Instance().ActiveObject());
}

TEST_F(Presses, DraggingAnImmovableObjectShowsATip) {
    using Hidden = HideInfoAndHighlightEnum;
    struct Case {
        bool draggable;
        Hidden hidden;
        bool isCamp, isTold;
    };
    for (Case each : {Case{true, Hidden::None, true, false},
                      {false, Hidden::x, true, false},
                      {false, Hidden::None, false, false},
                      {false, Hidden::Info, true, true}}) {
        Kind("Seed").Draggable = each.draggable;
        Kind("Seed").HideInfoAndHighlight = each.hidden;
        Play({"######"}, each.isCamp);
        Ref<DrawnObject> seed = Put("Seed", 1, 0);
        LogCapture log;  // without the table of tips
        Hold(seed);
        for (bool isDown : {true, false}) Hold(seed, isDown, {100, 0});
        EXPECT_EQ(log.Has("Tip_ImmovableObjects"), each.isTold) << EnumText(each.hidden) << each.isCamp;
        Leave();
    }
}

TEST_F(Presses, TheTargetOfADropIsMarkedInItsSize) {
    for (const char* name : {"Highlight_Blue1x1", "Highlight_Blue2x1", "Highlight Circle_Blue1x1"})
        Put(std::string(name) + ".node", R"({"name": "Mark"})");
    Kind("Flower").WidthInTiles = 2;
    Play({"######"});
    for (auto [name, x, mark] : {std::tuple("Seed", 0, "Highlight_Blue1x1"),
                                 {"Flower", 1, "Highlight_Blue2x1"},
                                 {"Zomblin", 4, "Highlight Circle_Blue1x1"}}) {
        Ref<DrawnObject> object = Kind(name).CreateInMetaCell(MetaCell(x, 0, Kind(name).WidthInTiles, 1));
        RunFrame();
        object->ShowDeadDropAutoTapTargetFeedback();
        Ref<Node> shown = DrawnObject::Here().s_dropTargetHighlight;
        ASSERT_TRUE(shown);
        EXPECT_EQ(shown->Name(), mark);
        EXPECT_EQ(Vector2(shown->Position()), object->Position2D());
        EXPECT_FALSE(object->CheckForDeadDropAutoTapConditions());
        object->HideAnyDeadDropAutoTargetFeedback();
        EXPECT_TRUE(shown->IsActiveSelf()) << "it is hidden by others";
        DrawnObject::HideDropTargetHighlightAndInfo();
        EXPECT_FALSE(shown->IsActiveSelf());
    }
}

TEST_F(Presses, EachNewObjectCanShowItsPower) {
    using Style = DragonPowerHeadlineStyleID;
    Put("FloatingTextPro_DragonPower_Up.node", R"({"name": "Power", "TextMesh": {}})");
    Kind("Seed").DragonPower = 7;
    for (Style style : {Style::OverallDelta, Style::SpecificToEveryDragon}) {
        DrawnObject::S().DragonPowerHeadlineStyle = style;
        Play({"######"}, true);
        Put("Seed", 1, 0);
        Wait(3.9f);
        EXPECT_FALSE(FindComponent<FloatingText>());
        Wait(0.2f);
        Ref<FloatingText> text = FindComponent<FloatingText>();
        ASSERT_EQ(bool(text), style == Style::SpecificToEveryDragon);
        if (text) EXPECT_EQ(text->GetComponent<TextMesh>()->Text(), "+7");
        Leave();
    }
}

TEST_F(Presses, AnObjectThatIsGoneIsNeitherSelectedNorShownInTheStrip) {
    Play({"######"});
    auto strip = Node::Create("Bar")->AddComponent<Component_ObjectInfoBar>();
    Ref<DrawnObject> seed = Put("Seed", 1, 0), other = Put("Seed", 3, 0);
    Tap(seed);
    ASSERT_EQ(strip->ShownObject(), seed);
    other->DestroyDrawnObject(DeathReasonID::Debug);
    EXPECT_EQ(strip->ShownObject(), seed);
    seed->DestroyDrawnObject(DeathReasonID::ToHouse);
    EXPECT_TRUE(seed->IsJustHidden());
    EXPECT_FALSE(strip->ShownObject());
    EXPECT_FALSE(MasterObjectMover::Instance().ActiveObject());
}

TEST_F(Presses, TheSignOfALongOneDisappearsAfterItsAnimationOrItsTime) {
    GameSettings::S().LongTouchIndicatorEnabled = GameSettings::S().LongTouchTipsSeen = true;
    SmallBoard::Put("Timed.node", R"({"name": "Timed"})");
    SmallBoard::Put("Played.node", R"({"name": "Played", "Component_AnimationEvent": {}})");
    SmallBoard::Put("Strip.node", R"({"name": "Strip", "children": [{"name": "Chooser"}],
        "Component_ObjectInfoBar": {"Bars": [], "SwitchBarContainer": "Chooser", "IndicatorAnim": ["Timed", "Played"]}})");
    Play({"######"});
    FindTemplate("Strip")->Create();
    for (bool isPlayed : {false, true}) {  // they take turns
        auto sign = [=] { return FindNode(isPlayed ? "Played(Clone)" : "Timed(Clone)"); };
        Ref<DrawnObject> seed = Put("Seed", isPlayed ? 4 : 1, 0);
        Hold(seed);
        Wait(1.5f);
        ASSERT_TRUE(sign());
        Wait(2);
        ASSERT_EQ(bool(sign()), isPlayed);
        if (sign())
            sign()->GetComponent<Component_AnimationEvent>()->OnEvent(
                Component_AnimationEvent::EventTime::Close);
        Hold(seed, false);
        EXPECT_FALSE(sign());
    }
}

TEST_F(Presses, PartnersAreFoundWithoutBeingClaimed) {
    Play({"######"});
    Ref<DrawnObject> lone = Put("Seed", 5, 0);
    for (int x : {0, 1}) Put("Seed", x, 0);
    RunFrame();
    List<Ref<DrawnObject>> partners;
    lone->CheckForMatchPartnersInCell(MetaCell(2, 0, 1, 1), partners);
    EXPECT_EQ(partners.Count(), 2);
    for (const Ref<DrawnObject>& partner : partners) EXPECT_TRUE(partner->Idle());
    lone->SetStateForOffGridRematchTest();
    EXPECT_TRUE(lone->TryClaimForMatch(partners.First()));
}

TEST_F(Presses, ATargetedObjectTremblesUntilTheAttackIsOver) {
    Play({"######"});
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    RunFrame();
    ObjectAnim::PlayObjectHitByProjectile(seed);
    ObjectAnim::PlayObjectTargettedByEnemy(seed);
    float farthest = 0;
    for (int frame = 0; frame < 120; ++frame) {
        RunFrame();
        if (frame > 60)
            farthest = std::max(
                farthest,
                (seed->m_localPositionAnimTarget->LocalPosition() - seed->m_originalPosition).Length());
    }
    EXPECT_GT(farthest, 0) << "a single shake would be over after 0.3 s";
    ObjectAnim::Stop_ObjectTargettedByEnemy(seed);
    Wait(1);
    EXPECT_EQ(seed->m_localPositionAnimTarget->LocalPosition(), seed->m_originalPosition);
}

TEST_F(Presses, AnObjectCanBeReducedToItsPicture) {
    Play({"######"});
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    RunFrame();
    Ref<Node> node = seed->GetNode();
    seed->DestroyComponent();
    RunFrame();
    EXPECT_FALSE(seed);
    EXPECT_TRUE(node);
}

TEST_F(Presses, TheTimeForATapRunsOutDuringThePress) {
    Play({"######"});
    Ref<DrawnObject> seed = Put("Seed", 1, 0);
    RunFrame();
    inject::Mouse(camera->WorldToScreen({seed->Position2D(), 0}), true);
    for (auto [seconds, left] : {std::pair(0.3f, 0.5f), {0.6f, 0.f}}) {
        Wait(seconds);
        EXPECT_NEAR(MasterObjectMover::Instance().TapTimerPercent(), left, 0.1f);
    }
    inject::Mouse(camera->WorldToScreen({seed->Position2D(), 0}), false);
}

TEST_F(Presses, QuickTapsOnDisappearingObjectsAllCount) {
    static int taps = 0;
    CustomCalls::Register("GoAway", [](Ref<DrawnObject> object, CallDetails) {
        ++taps;
        return object->TrySetToSetToDying(DeathReasonID::Tapped);
    });
    Kind("Seed").InterceptTapFunc = "GoAway";
    for (int framesOfAPress : {1, 2, 3}) {
        Play({"######"});
        taps = 0;
        std::vector<Vector2> places;
        for (int x : {1, 2, 3, 4})
            places.push_back(Vector2(camera->WorldToScreen({Put("Seed", x, 0)->Position2D(), 0})));
        for (Vector2 place : places)
            for (bool isDown : {true, false}) {
                inject::Mouse(place, isDown);
                for (int i = 0; i < framesOfAPress; ++i) RunFrame();
            }
        Wait(1);
        EXPECT_EQ(taps, 4) << framesOfAPress;
        Leave();
    }
}

/// Even as long as it hasn't left its cell.
TEST_F(Presses, ZomblinsNeverTakeAnObjectThatThePlayerDrags) {
    auto& zomblin = static_cast<EnemyDefinition&>(Kind("Zomblin"));
    zomblin.Chance_EvilAction = zomblin.Weight_Break = 1;
    zomblin.Break_UpToLevel = 1;
    zomblin.SecondsToAttackForRange = {1, 1};
    Kind("Seed").EnemyBreakable = true;
    Play({"########", "########", "########"});
    Ref<DrawnObject> seed = Put("Seed", 6, 1);
    Put("Zomblin", 4, 1);
    Hold(seed);
    Hold(seed, true, {20, 0});
    ASSERT_TRUE(MasterObjectMover::Instance().IsDraggingObject());
    for (int frame = 0; frame < 300; ++frame) {
        RunFrame();
        ASSERT_EQ(seed->State(), MatchStateID::Idle);
    }
    Hold(seed, false);
    Wait(5);
    EXPECT_EQ(BoardFaults(), "");
}
