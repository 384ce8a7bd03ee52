#include <cmath>

#include "SmallBoard.h"
#include "ads/AbstractAdvertising.h"
#include "ads/ReRir.h"
#include "board/input/IGameObjectInputListener.h"
#include "board/input/InputManager.h"
#include "core/game/Game.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/picking/Collider.h"
#include "engine/platform/NativeDialog.h"
#include "objects/merge/MasterObjectMover.h"

namespace {
/// A camera at the origin, controlled as in play.
struct Views : SmallBoard {
    void SetUp() override {
        SmallBoard::SetUp();
        Node::Create("Game")->AddComponent<Game>();
        Ref<Node> node = Node::CreateInactive("Camera");
        node->SetPosition({0, 0, -10});
        node->AddComponent<Camera>()->SetMain(true);
        node->GetComponent<Camera>()->SetSize(4);
        camera = node->AddComponent<CameraManager>();
        node->SetActive(true);
        camera->bounds = {{-50, -50, -1}, {50, 50, 1}};
        camera->residualDragTime = 0.5f;
        Game::S().GameState = GameStateID::InLevel;
        RunFrame();
    }
    static Vector2 Middle() { return {float(Screen::Width() / 2), float(Screen::Height() / 2)}; }
    /// Holds the mouse there for one frame.
    static void Hold(Vector2 pixels, bool isDown = true) {
        inject::Mouse(pixels, isDown);
        RunFrame();
    }
    static void RunFrames(int count) {
        while (count-- > 0) RunFrame();
    }
    Vector2 Under(Vector2 pixels) const { return camera->GetCamera()->ScreenToWorld({pixels, 10}); }

    Ref<CameraManager> camera;
};

struct Marker : Component, IGameObjectInputListener {
    void On_GameObject_Tapped() override { heard += "tap "; }
    void On_GameObject_DoubleTapped() override { heard += "double "; }
    void On_GameObject_Released() override { heard += "release "; }
    std::string heard;
};

struct Follower : Component {
    void Update() override { way = way + InputManager::MouseFingerFrameDisplacement(); }
    Vector2 way;
};
}  // namespace

TEST_F(Views, TheWorldStaysUnderTheFingerAndGlidesOn) {
    Hold(Middle());
    Hold(Middle() + Vector2{40, 0});
    RunFrame();
    ASSERT_EQ(camera->State, CameraStateID::Drag);
    Vector2 held = Under(Middle() + Vector2{40, 0});
    for (int i = 1; i <= 6; ++i) {
        Vector2 finger = Middle() + Vector2{40.f + 20 * float(i), 10.f * float(i)};
        Hold(finger);
        EXPECT_LT((Under(finger) - held).Length(), 1e-3f);
    }
    Vector2 place = camera->Position2D();
    Hold(Middle() + Vector2{160, 60}, false);
    RunFrames(5);
    EXPECT_LT(camera->Position2D().x, place.x - 0.1f) << "it keeps gliding";
    RunFrames(40);
    EXPECT_TRUE(camera->IsIdle());

    bool isHeldBack = false;
    camera->isLocked = true;
    camera->OnHeldBack.Add({camera, [&] { isHeldBack = true; }});
    place = camera->Position2D();
    Hold(Middle());
    RunFrame();
    EXPECT_FALSE(isHeldBack);
    Hold(Middle() + Vector2{200, 0});
    RunFrames(3);
    EXPECT_EQ(camera->Position2D(), place);
    EXPECT_TRUE(isHeldBack);
}

TEST_F(Views, TheWorldDoesNotStickToTheMouseAfterAFilmOrQuestion) {
    struct Film : AbstractAdvertising {
        void ShowRewardedVideo(const std::string&, bool, int) override {}
        bool IsRewardedVideoPlaying() const override { return isPlaying; }
        bool isPlaying = false;
    };
    auto film = Make<Film>();
    ReRir::AddExternalAds(film);
    for (bool isFilm : {true, false}) {
        Hold(Middle());
        Hold(Middle() + Vector2{40, 0});
        RunFrame();
        ASSERT_EQ(camera->State, CameraStateID::Drag);
        Vector2 place = camera->Position2D();
        film->isPlaying = isFilm;
        if (!isFilm) NativeDialog::Show("", "", "", "").Forget();
        Hold(Middle() + Vector2{40, 0}, false);
        Hold(Middle() + Vector2{200, 0});
        film->isPlaying = false;  // this click closes it
        if (!isFilm) NativeDialog::Answer(true);
        Hold(Middle() + Vector2{200, 0}, false);
        Hold(Middle() + Vector2{300, 0}, false);
        EXPECT_EQ(camera->Position2D(), place);
    }
}

TEST_F(Views, ASlowFrameDoesNotFlingTheViewFarther) {
    Hold(Middle());
    Hold(Middle() + Vector2{40, 0});
    RunFrame();
    frameclock::SetFixedStep(0.5);
    Hold(Middle() + Vector2{240, 0});
    frameclock::SetFixedStep(1 / 60.0);
    Vector2 place = camera->Position2D();
    Hold(Middle() + Vector2{240, 0}, false);
    RunFrames(45);
    EXPECT_LT((camera->Position2D() - place).Length(), (Under({100, 0}) - Under({})).Length());
}

TEST_F(Views, TwoFingersZoomAroundTheirMidpoint) {
    auto pinch = [](float reach, TouchPhase phase) {
        inject::Touch(1, Middle() + Vector2{100 - reach, 50}, phase);
        inject::Touch(2, Middle() + Vector2{100 + reach, 50}, phase);
        RunFrame();
    };
    pinch(60, TouchPhase::Began);
    for (float reach = 70; reach < 130; reach += 10) pinch(reach, TouchPhase::Moved);
    ASSERT_EQ(camera->State, CameraStateID::Drag);
    float zoom = camera->Zoom();
    EXPECT_LT(zoom, 4);
    for (float reach = 130; reach < 2000; reach += 100) pinch(reach, TouchPhase::Moved);
    EXPECT_EQ(camera->Zoom(), camera->zoomMin);
    for (float reach = 1830; reach > 200; reach -= 100) pinch(reach, TouchPhase::Moved);
    EXPECT_GT(camera->Zoom(), zoom);
    pinch(230, TouchPhase::Ended);
    for (int i = 0; i < 5; ++i) {
        inject::Wheel(-30);
        RunFrames(2);
    }
    EXPECT_EQ(camera->Zoom(), camera->zoomMax);
    InputManager::S().IsZoomDisabled = true;
    inject::Wheel(3);
    RunFrames(2);
    EXPECT_EQ(camera->Zoom(), camera->zoomMax);
}

TEST_F(Views, TheWheelDoesNotZoomWhileTheBoardIsCovered) {
    Open({"##"});
    Game::S().CurrentLevel = level;
    level->ActivePausers.Add(camera);
    float zoom = camera->Zoom();
    for (bool isCovered : {true, false}) {
        inject::Wheel(3);
        RunFrames(2);
        EXPECT_EQ(camera->Zoom() == zoom, isCovered);
        level->ActivePausers.Clear();
    }
}

TEST_F(Views, TheWorldMapScrollsToItsEndsInAnyWindow) {
    int width = Screen::Width(), height = Screen::Height(), changes = 0;
    Game::S().GameState = GameStateID::WorldMap;
    camera->SetZoom(3);
    camera->bounds = {{0, 0, -1}, {18, 0, 1}};
    camera->OnCameraBoundsChanged.Subscribe({camera, [&](bool) { ++changes; }});
    for (auto [w, h] : {std::pair(900, 720), {1700, 600}}) {
        changes = 0;
        Screen::Resize(w, h);
        RunFrame();
        EXPECT_EQ(changes, 1);
        camera->CenterAt(-4, 0);
        RunFrames(60);
        EXPECT_NEAR(camera->GetCamera()->View().x, 0, 0.01f);
        camera->CenterAt(22, 0);
        RunFrames(60);
        EXPECT_NEAR(camera->LastCameraBoundsSize().y, 18, 0.01f);
    }
    Screen::Resize(width, height);
}

TEST_F(Views, TheCameraComesCloseToOpenedLand) {
    Open(std::vector<std::string>(40, std::string(40, '#')));
    RunFrame();
    camera->bounds = {{-99, -99, -1}, {99, 99, 1}};
    constexpr float zoom = CameraManager::k_zoomWidest_InOpenedCamp;
    Vector2 inland = board->GetCell(20, 20)->Center(), corner = board->GetCell(0, 0)->Center();
    for (Vector2 left : {inland, corner, corner - Vector2{9, 9}}) {
        camera->InitFromSaveData({{left, -10}, 20});
        camera->ComeCloseToLand(zoom);
        RunFrame();
        EXPECT_EQ(camera->Zoom(), zoom);
        if (left == inland) {
            EXPECT_EQ(camera->Position2D(), inland) << "it stays where the player left it";
        } else {
            EXPECT_NEAR(camera->Position2D().y, corner.y + zoom / 2, 0.01f)
                << "a quarter of the screen shows the sea";
        }
    }
}

TEST_F(Views, ADamagedZoomIsBroughtIntoItsRange) {
    camera->zoomMin = camera->zoomMax = CameraManager::k_zoomWidest_WorldMap;
    for (float size : {0.f, 5e19f, INFINITY, NAN}) {
        camera->InitFromSaveData({{}, size});
        EXPECT_EQ(camera->Zoom(), CameraManager::k_zoomWidest_WorldMap) << size;
    }
}

TEST_F(Views, TheCameraGoesWhereItIsSent) {
    int arrivals = 0;
    camera->SwoopTo(5, 3, {camera, [&] { ++arrivals; }}, 0.2f);
    RunFrames(60);
    EXPECT_EQ(camera->Position2D(), Vector2(5, 3));
    EXPECT_EQ(arrivals, 1);
    camera->SwoopTo(0, 0, {camera, [&] { ++arrivals; }}, 0.2f);
    RunFrame();
    camera->CenterAt(5, 3);
    RunFrame();
    EXPECT_EQ(arrivals, 2) << "the camera was moved elsewhere, but the callback is still called";
    camera->SwoopTo(0, 0, {.left = 200});
    RunFrames(200);
    EXPECT_LT((Under(Middle() + Vector2{100, 0}) - Vector2{}).Length(), 0.02f)
        << "in the middle of the uncovered part";
    Ref<DrawnObject> object = NewObject(flower);
    camera->SetFollowTarget(object, true);
    object->GetNode()->SetPosition({2, 2});
    RunFrames(120);
    EXPECT_EQ(camera->State, CameraStateID::Follow);
    DestroyNow(object->GetNode());
    RunFrame();
    EXPECT_TRUE(camera->IsIdle());
    camera->bounds = {{0, 0, -1}, {1, 1, 1}};
    camera->CenterAt(1.5f, 0.5f);
    RunFrame();
    EXPECT_NEAR(camera->Position().x, 1.5f - 0.33f * 0.5f, 1e-4f) << "a third of the way back each frame";
    RunFrames(40);
    EXPECT_NEAR(camera->Position().x, 1, 1e-3f);
}

TEST_F(Views, DraggingPastTheWindowsEdgeScrollsNoFasterThanAtIt) {
    Open({"########"});
    Game::S().CurrentLevel = level;
    MatchObjectDefinition seed;
    seed.Draggable = seed.Selectable = true;
    Ref<DrawnObject> object = NewObject(seed);
    Stand(object, 3, 0);
    auto wayAt = [&](float x, bool isPopupOpening = false) {
        camera->CenterAt(object->Footprint().X(), object->Footprint().Y());
        RunFrame();
        Hold(Middle(), false);
        Hold(Middle());
        Hold(Middle() + Vector2{100, 0});
        Hold({x, Middle().y});
        EXPECT_TRUE(MasterObjectMover::Instance().IsDraggingObject());
        if (isPopupOpening) level->ActivePausers.Add(camera);
        Vector2 before = camera->Position2D();
        Hold({x, Middle().y});
        Vector2 way = camera->Position2D() - before;
        level->ActivePausers.Clear();
        Hold(Middle(), false);
        return way.x;
    };
    float atEdge = wayAt(float(Screen::Width()));
    EXPECT_GT(atEdge, 0);
    EXPECT_NEAR(wayAt(5 * float(Screen::Width())), atEdge, 0.001f);
    EXPECT_EQ(wayAt(float(Screen::Width()), true), 0);
}

TEST_F(Views, AJumpIsNotStoppedAtTheEdgeOfTheBoard) {
    camera->GetNode()->SetPosition({6, 6, -10});
    camera->bounds = {{0, 0, -1}, {4, 3, 1}};
    camera->CenterAt(2, 1);
    camera->StayInBounds();
    RunFrame();
    EXPECT_EQ(camera->Position2D(), Vector2(2, 1));
}

TEST_F(Views, TheCameraZoomsInTheGivenTimeUnlessCancelled) {
    CancelSource cancel;
    Task<bool> whole = camera->TweenZoomTo(2, 0.1f, {});
    EXPECT_TRUE(camera->Pause);
    RunFrames(10);
    EXPECT_TRUE(whole.Result());
    EXPECT_EQ(camera->Zoom(), 2);
    Task<bool> cut = camera->TweenZoomTo(9, 1, cancel.GetToken());
    RunFrames(10);
    cancel.Cancel();
    RunFrames(2);
    EXPECT_FALSE(cut.Result());
    EXPECT_LT(camera->Zoom(), 4);
    EXPECT_FALSE(camera->Pause);
}

TEST_F(Views, MarkersReactToTaps) {
    Game::S().GameState = GameStateID::WorldMap;
    camera->SetEnabled(false);
    Ref<Node> node = Node::Create("Marker");
    node->AddComponent<BoxCollider>();
    Ref<Marker> marker = node->AddComponent<Marker>();
    auto tap = [&](int frames, Vector2 way = {}) {
        marker->heard.clear();
        camera->GetNode()->SetPosition({0, 0, -10});
        Hold(Middle());
        RunFrames(frames);
        Hold(Middle() + way, false);
        RunFrame();
        return marker->heard;
    };
    EXPECT_EQ(tap(3), "release tap ");
    EXPECT_EQ(tap(3), "release double ");
    EXPECT_EQ(tap(3), "release double ");
    RunFrames(40);
    EXPECT_EQ(tap(3), "release tap ");
    EXPECT_EQ(tap(40), "release ") << "held too long";
    RunFrames(40);
    EXPECT_EQ(tap(3, {30, 0}), "release ") << "moved too far";
}

TEST_F(Views, TheObjectOnTheCellUnderTheFingerIsFound) {
    Open({"###", "###"});
    Game::S().CurrentLevel = level;
    Ref<DrawnObject> object = NewObject(flower);
    Stand(object, 1, 1);
    camera->CenterAt(object->Footprint().X(), object->Footprint().Y());
    RunFrame();
    inject::Mouse(Middle(), false);
    RunFrame();
    EXPECT_EQ(InputManager::CellUnderCursor(), board->GetCell(1, 1));
    EXPECT_EQ(InputManager::ObjectUnderCursor(), object);
    InputManager::S().MuteMode = true;
    RunFrame();
    EXPECT_FALSE(InputManager::ObjectUnderCursor());
}

TEST_F(Views, TheFingersMovesAddUpToItsWholeWay) {
    Hold(Middle());
    Ref<Follower> follower = Node::Create("Follower")->AddComponent<Follower>();
    for (Vector2 way : {Vector2{5, 0}, {5, 0}, {-20, 30}}) Hold(Middle() + way);
    EXPECT_EQ(follower->way, Vector2(-20, 30));
}

TEST_F(Views, ParallaxLayersFollowTheCameraAndWrapAround) {
    Put("Layer.node", R"({"name": "Layer", "position": [1, 0, 5],
        "ParallaxLayer": {"m_cameraOriginPoint": "Origin", "m_movementFactor": 0.5, "m_lockY": true, "m_wrapX": true},
        "children": [{"name": "A"}, {"name": "B", "position": [12, 0]}, {"name": "Origin", "position": [-1, 0]}]})");
    Ref<Node> layer = FindTemplate("Layer")->Create();
    Ref<Node> origin = layer->Find("Origin");
    origin->SetParent(nullptr);
    RunFrame();
    EXPECT_EQ(layer->LocalPosition(), Vector3(1, 0, 5));
    camera->bounds = {{-500, -500, -1}, {500, 500, 1}};
    camera->CenterAt(100, 20);
    RunFrame();
    EXPECT_EQ(layer->LocalPosition(), Vector3(51, 0, 5));
    // The region is 24 wide: each piece has moved by whole widths to stay near the camera.
    float a = layer->Find("A")->Position().x, b = layer->Find("B")->Position().x;
    EXPECT_LE(std::abs(a - 100), 12.01f);
    EXPECT_LE(std::abs(b - 100), 12.01f);
    EXPECT_NEAR(std::abs(a - b), 12, 1e-3f);
}
