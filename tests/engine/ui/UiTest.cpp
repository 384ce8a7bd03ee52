#include <SDL.h>
#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Stage.h"
#include "engine/motion/TweenComponent.h"
#include "engine/platform/Device.h"
#include "engine/platform/NativeDialog.h"
#include "engine/script/ScriptLine.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiAfterimage.h"
#include "engine/ui/UiAnchor.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiDropDown.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiScrollBar.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiToggle.h"

namespace {
std::string heard;

struct Destroyer : Component {
    void Destroy() {
        heard += " destroyed";
        DestroyNow(UiEvents::PressedNode());
    }
    static void Describe(Fields<Destroyer>& fields) { fields.Handler<&Destroyer::Destroy>(); }
};

struct Listener : Component {
    void Hear() { heard += "sent "; }
    static void Describe(Fields<Listener>& fields) { fields.Handler<&Listener::Hear>(); }
};

/// Records the pictures that are drawn.
struct Recorder : Painter {
    std::vector<std::pair<Rect, Rect>> parts;   // the part of the texture, and its place
    std::vector<std::pair<float, float>> seen;  // height in the world, and alpha
    Shared<Texture> white = Texture::MakeWhite();
    void Picture(const Texture&, Rect area, Rect place, const Matrix& matrix, const Tint& tint) override {
        parts.push_back({area, place});
        seen.push_back({matrix.origin.y, tint.color.a});
    }
    void Corners(const Texture&, const Corner (&)[4], const Tint&) override {}
    void Text(const TextLayout&, const Matrix&, const Tint&) override {}
    void Clip(const std::optional<Rect>&) override {}
    const Texture& White() override { return *white; }
};

/// An interface on a screen of 1280 x 720 pixels: 2 units per pixel, with (0, 0) in the middle.
struct Interface : testing::Test {
    void SetUp() override {
        heard.clear();
        Screen::Resize(1280, 720);
        Ref<Node> eye = Node::Create("camera");
        eye->SetLocalPosition({0, 0, -10});
        Ref<Camera> camera = eye->AddComponent<Camera>();
        camera->SetSize(1);
        eye->AddComponent<UiEventCamera>();
        root = Node::Create("root");
        root->AddComponent<UiRoot>();
    }
    template <class T = UiWidget>
    Ref<T> Add(const char* name, Vector2 place, Vector2 size, int depth = 0, Ref<Node> parent = {}) {
        Ref<Node> node = Node::Create(name, parent ? parent : root);
        node->SetLocalPosition(place);
        Ref<T> widget = node->AddComponent<T>();
        widget->SetSize(size);
        widget->SetDepth(depth);
        return widget;
    }
    Ref<UiTouchBox> AddBox(const char* name, Vector2 place, int depth, Ref<Node> parent = {}) {
        Ref<UiTouchBox> box = Add(name, place, {100, 100}, depth, parent)->AddComponent<UiTouchBox>();
        box->Clicked.Add({box, [=] { heard += std::string(name) + " "; }});
        return box;
    }
    /// Shows 200 by 400 units of its children.
    Ref<Node> AddView() {
        Ref<Node> view = Node::Create("view", root);
        Ref<UiPanel> panel = view->AddComponent<UiPanel>();
        panel->SetClipping(UiClipping::Clip);
        panel->SetRegion({-100, -200, 200, 400});
        return view;
    }
    /// For boxes in a column.
    Ref<UiGrid> AddList(Ref<Node> view) {
        Ref<UiGrid> grid = Node::Create("grid", view)->AddComponent<UiGrid>();
        grid->SetCellSize({100, 100});
        grid->SetPerLine(1);
        return grid;
    }
    /// Sets a field as a template would.
    template <class T, class V>
    static void Fill(Ref<T> target, const char* field, V value) {
        *static_cast<V*>(target->GetType().fields().Find(field)->In(target.Get())) = value;
    }
    static Vector2 Pixels(Vector2 units) { return {640 + units.x / 2, 360 + units.y / 2}; }
    static void Touch(Vector2 units, TouchPhase phase) {
        inject::Touch(1, Pixels(units), phase);
        RunFrame();
    }
    static void Tap(Vector2 units) {
        Touch(units, TouchPhase::Began);
        Touch(units, TouchPhase::Ended);
        RunFrame();
    }
    Ref<Node> root;
};
}  // namespace

TEST_F(Interface, TheTopmostBoxGetsTheTouch) {
    AddBox("low", {0, 0}, 1);
    Ref<UiTouchBox> high = AddBox("high", {20, 0}, 2);
    RunFrame();
    Tap({0, 0});
    EXPECT_EQ(heard, "high ");
    high->Clicked.Clear();
    Tap({0, 0});
    EXPECT_EQ(heard, "high ") << "a box without listeners blocks taps";
    Ref<Node> panel = Node::Create("panel", root);
    panel->AddComponent<UiPanel>()->SetDepth(5);
    AddBox("in panel", {0, 0}, -3, panel);
    RunFrame();
    Tap({0, 0});
    EXPECT_EQ(heard, "high in panel ");
    panel->GetComponent<UiPanel>()->SetClipping(UiClipping::Clip);
    panel->GetComponent<UiPanel>()->SetRegion({30, -50, 20, 100});
    Tap({0, 0});
    EXPECT_EQ(heard, "high in panel ") << "cut off there";
    Tap({40, 0});
    EXPECT_EQ(heard, "high in panel in panel ");
}

TEST_F(Interface, ATouchBelongsToTheInterfaceUntilItEnds) {
    Ref<UiTouchBox> box = AddBox("box", {0, 0}, 1);
    box->Dragged.Add({box, [](Vector2 way) { heard += std::to_string(int(std::round(way.x))) + " "; }});
    RunFrame();
    Touch({0, 0}, TouchPhase::Began);
    EXPECT_TRUE(UiEvents::HasTouch(1));
    EXPECT_EQ(UiEvents::PressedNode(), box->GetNode());
    Touch({500, 0}, TouchPhase::Moved);
    Touch({510, 0}, TouchPhase::Moved);
    Touch({0, 0}, TouchPhase::Ended);
    EXPECT_TRUE(UiEvents::HasTouch(1)) << "still listed in its last frame";
    RunFrame();
    EXPECT_FALSE(UiEvents::HasTouch(1));
    EXPECT_EQ(heard, "500 10 -510 ") << "a drag isn't a click";
    Touch({300, 300}, TouchPhase::Began);
    EXPECT_FALSE(UiEvents::HasTouch(1));
}

TEST_F(Interface, TheScreenGetsTouchesBeforePanelsOnTheBoard) {
    constexpr int k_layer = 5;
    root->SetLayerInTree(k_layer);
    Camera::All()[0]->SetMask(1 << k_layer);
    Ref<Camera> game = Node::Create("game camera")->AddComponent<Camera>();
    game->SetMask(1);
    game->SetMain(true);
    game->SetSize(3.6f);
    Ref<Node> meter = Node::Create("meter");
    meter->SetLocalScale({1 / 240.f, 1 / 240.f, 1});
    meter->SetPosition({2, 0, 0});  // 200 pixels right of the middle
    AddBox("meter", {0, 0}, 9, meter);
    RunFrame();
    Tap({400, 0});
    AddBox("screen", {400, 0}, 0)->GetNode()->SetLayer(k_layer);
    RunFrame();
    Tap({400, 0});
    EXPECT_EQ(heard, "meter screen ");
    UiEvents::SetTouchable(false);
    Tap({400, 0});
    EXPECT_EQ(heard, "meter screen meter ") << "taps pass through the screen's widgets";
    UiEvents::SetTouchable(true);
    UiEvents::IgnoreAll(true);
    Tap({400, 0});
    EXPECT_EQ(heard, "meter screen meter ");
}

TEST_F(Interface, InvisibleOrDisabledWidgetsGetNoTouches) {
    AddBox("board", {0, 0}, 0);
    Ref<Node> popup = Add("popup", {0, 0}, {400, 400}, 1)->GetNode();
    Ref<Node> body = AddBox("body", {0, 0}, 2, popup)->GetNode();
    Ref<UiButton> button = body->AddComponent<UiButton>();
    button->Clicked.Add({button, [] { heard += "button "; }});
    RunFrame();
    SetAlpha(popup->GetComponent<UiWidget>(), 0);
    Tap({0, 0});
    EXPECT_EQ(heard, "board ") << "a popup that hasn't faded in yet";
    SetAlpha(popup->GetComponent<UiWidget>(), 0.5f);
    Tap({0, 0});
    button->SetEnabled(false);
    Tap({0, 0});
    EXPECT_EQ(heard, "board button body body ");
}

TEST_F(Interface, ScriptsTouchTheWidgetTheyName) {
    auto place = [](const char* words) -> std::string {
        try {
            Vector2 found = ScriptLine(words).Place();
            return ToText(found.x) + " " + ToText(found.y);
        } catch (const InvalidOperation& error) {
            return error.what();
        }
    };
    Ref<Node> left = AddBox("card(Clone)", {-400, 0}, 1)->GetNode();
    Ref<Node> right = AddBox("card(Clone)", {400, 200}, 1)->GetNode();
    AddBox("buy", {0, -100}, 2, left);
    AddBox("buy", {0, -100}, 2, right);
    Add<UiLabel>("price", {400, 200}, {80, 40}, 2)->SetText("20 gems");
    AddBox("far", {2000, 0}, 1);
    RunFrame();
    EXPECT_EQ(place("card"), "440 360");
    EXPECT_EQ(place("card:2"), "840 460");
    EXPECT_EQ(place("buy:2"), "840 410");
    EXPECT_EQ(place("root/card/buy"), "440 310");
    EXPECT_EQ(place("\"20 gems\""), "840 460") << "it is above the card";
    Localization::Import("Prices", "Term,en,de\nTwenty,20 gems,20 Edelsteine");
    EXPECT_EQ(place("Prices/Twenty"), "840 460");
    EXPECT_EQ(place("uy"), "there is no uy to touch");
    EXPECT_EQ(place("far"), "root/far is outside the window");
    AddBox("popup", {-400, 0}, 5);
    AddBox("popup", {400, 200}, 5);
    RunFrame();
    EXPECT_EQ(place("root/card"), "root/card(Clone) is covered by root/popup");
    EXPECT_EQ(place("\"20 gems\""), "root/price is covered by root/popup");
}

TEST_F(Interface, ATouchFromTheBoardStillKnowsTheWidgetBelowIt) {
    Ref<UiTouchBox> box = AddBox("bar", {0, 0}, 1);
    RunFrame();
    Touch({300, 0}, TouchPhase::Began);
    EXPECT_FALSE(UiEvents::HoveredNode());
    Touch({10, 20}, TouchPhase::Moved);
    EXPECT_EQ(UiEvents::HoveredNode(), box->GetNode());
    EXPECT_FALSE(UiEvents::HasTouch(1));
    EXPECT_LT((UiEvents::FingerIn(*box->GetNode()) - Vector2(10, 20)).Length(), 0.01f);
    Rect pixels = UiEvents::InPixels(*box->GetNode(), {10, 20, 100, 60});
    EXPECT_LT((Vector2(pixels.x, pixels.y) - Pixels({10, 20})).Length(), 0.01f);
    EXPECT_LT((Vector2(pixels.width, pixels.height) - Vector2(50, 30)).Length(), 0.01f);
    Touch({10, 20}, TouchPhase::Ended);
    RunFrame();
    EXPECT_FALSE(UiEvents::HoveredNode());
    EXPECT_EQ(heard, "");
}

TEST_F(Interface, APressedButtonIsLoweredUntilADragOrARelease) {
    Ref<Node> node = Add("button", {0, 0}, {100, 100})->GetNode();
    node->AddComponent<UiTouchBox>();
    Ref<UiButton> button = node->AddComponent<UiButton>();
    button->Clicked.Add({button, [] { heard += "click "; }});
    RunFrame();
    Tap({0, 49});
    EXPECT_EQ(heard, "click ") << "the upper edge moves down with the button, but still counts";
    Touch({0, 0}, TouchPhase::Began);
    EXPECT_LT(node->LocalPosition().y, 0);
    Touch({0, 40}, TouchPhase::Moved);
    EXPECT_EQ(node->LocalPosition(), Vector3(0, 0)) << "this press can no longer become a click";
    Touch({0, 40}, TouchPhase::Ended);
    Touch({0, 0}, TouchPhase::Began);
    node->SetLocalPosition({20, 30});  // placed by its grid
    Touch({0, 0}, TouchPhase::Ended);
    EXPECT_EQ(node->LocalPosition(), Vector3(20, 30));
    node->AddComponent<UiAnchor>()->bottom = UiAnchorEdge{nullptr, 0, 670};
    Touch({20, 0}, TouchPhase::Began);
    EXPECT_EQ(node->LocalPosition(), Vector3(20, -6))
        << "the anchor keeps its position, but the button still moves when pressed";
    Touch({20, 0}, TouchPhase::Ended);
    EXPECT_EQ(node->LocalPosition(), Vector3(20, 0));
}

TEST_F(Interface, ATapInASlowFrameIsNotALongPress) {
    Ref<UiTouchBox> box = AddBox("tap", {0, 0}, 1);
    box->LongPressed.Add({box, [] { heard += "long "; }});
    RunFrame();
    Touch({0, 0}, TouchPhase::Began);
    frameclock::SetFixedStep(1.1);
    Touch({0, 0}, TouchPhase::Ended);
    frameclock::SetFixedStep(1 / 60.0);
    EXPECT_EQ(heard, "tap ");
    Touch({0, 0}, TouchPhase::Began);
    for (int i = 0; i < 65; ++i) Touch({0, 0}, TouchPhase::Held);
    EXPECT_EQ(heard, "tap long ");
}

TEST_F(Interface, APressInterruptedByTheDeviceEndsWithoutAClick) {
    Ref<UiTouchBox> box = AddBox("box", {0, 0}, 1);
    box->Pressed.Add({box, [](bool isDown) { heard += isDown ? "down " : "up "; }});
    RunFrame();
    Touch({0, 0}, TouchPhase::Began);
    NativeDialog::Show("", "", "", "").Forget();
    RunFrame();
    Touch({0, 0}, TouchPhase::Ended);
    NativeDialog::Answer(true);
    RunFrame();
    EXPECT_EQ(heard, "down up ");
    EXPECT_EQ(UiEvents::HeldTouches(), 0);
    Tap({0, 0});
    EXPECT_EQ(heard, "down up down up box ");
}

TEST_F(Interface, ANewTouchReleasesOneWhoseEndGotLost) {
    for (const char* name : {"a", "b"}) {
        Ref<UiTouchBox> box = AddBox(name, {*name == 'a' ? 0.f : 300.f, 0}, 1);
        box->Pressed.Add({box, [=](bool isDown) { heard += name + std::string(isDown ? "+ " : "- "); }});
    }
    RunFrame();
    Touch({0, 0}, TouchPhase::Began);
    Tap({300, 0});
    EXPECT_EQ(heard, "a+ a- b+ b- b ");
    EXPECT_EQ(UiEvents::HeldTouches(), 0);
}

TEST_F(Interface, IgnoringAllInputReleasesThePressedWidget) {
    Ref<UiTouchBox> box = AddBox("box", {0, 0}, 1);
    box->Pressed.Add({box, [](bool isDown) { heard += isDown ? "down " : "up "; }});
    RunFrame();
    Touch({0, 0}, TouchPhase::Began);
    UiEvents::IgnoreAll(true);
    RunFrame();
    EXPECT_EQ(heard, "down up ");
    EXPECT_TRUE(UiEvents::HasTouch(1)) << "the board still ignores it";
    UiEvents::IgnoreAll(false);
    Touch({0, 0}, TouchPhase::Ended);
    EXPECT_EQ(heard, "down up ");

    box->Pressed.Add({box, [](bool isDown) { UiEvents::IgnoreAll(isDown); }});
    Touch({0, 0}, TouchPhase::Began);
    RunFrame();
    EXPECT_EQ(heard, "down up down up ");
    Touch({0, 0}, TouchPhase::Ended);
    RunFrame();
    Touch({0, 0}, TouchPhase::Began);
    EXPECT_EQ(heard, "down up down up down ") << "a listener can turn events on again";
}

TEST_F(Interface, AButtonIgnoresTapsUntilThePlayerCouldSeeIt) {
    UiIntent::SetSecondsToSee(0.4);
    Ref<Node> view = AddView();
    Ref<Node> button = AddBox("button", {0, 0}, 1, view)->GetNode();
    Ref<UiScrollView> scroll = view->AddComponent<UiScrollView>();
    Vector2 place{0, 150};  // at the top of the list
    auto wait = [](int frames) {
        for (int i = 0; i < frames; ++i) RunFrame();
    };
    wait(15);
    Touch(place, TouchPhase::Began);
    EXPECT_EQ(UiEvents::PressedNode(), button) << "the button has captured the touch";
    wait(15);
    Touch(place, TouchPhase::Ended);
    EXPECT_EQ(heard, "") << "it was pressed too early";
    Tap(place);
    EXPECT_EQ(heard, "button ");

    button->SetActive(false);
    button->SetActive(true);
    Tap(place);
    EXPECT_EQ(heard, "button button ") << "it was never hidden for a whole frame";
    button->SetActive(false);
    RunFrame();
    button->SetActive(true);
    Tap(place);
    Touch(place, TouchPhase::Began);
    Touch({0, 50}, TouchPhase::Moved);
    EXPECT_TRUE(scroll->IsDragged()) << "at once";
    Touch(place, TouchPhase::Ended);
    EXPECT_EQ(heard, "button button ");

    wait(60);
    UiIntent::RenewUnasked(*view, 0.8);
    wait(30);
    Tap(place);
    EXPECT_EQ(heard, "button button ") << "the button has a new meaning";
    wait(25);
    UiIntent::RenewAll();
    Tap(place);
    EXPECT_EQ(heard, "button button ") << "it was covered";
    wait(25);
    Tap(place);
    EXPECT_EQ(heard, "button button button ");
}

TEST_F(Interface, ADoubleClickDoesNotReachTheWidgetBelow) {
    UiIntent::SetSecondsToSee(0.4);
    AddBox("below", {0, 0}, 1);
    AddBox("beside", {300, 0}, 1);
    Ref<Node> window = AddBox("window", {0, 0}, 5)->GetNode();
    window->GetComponent<UiTouchBox>()->Clicked.Add({window, [=] { window->SetActive(false); }});
    auto wait = [](int frames) {
        for (int i = 0; i < frames; ++i) RunFrame();
    };
    wait(30);
    Tap({0, 0});
    EXPECT_FALSE(UiIntent::IsMeant(Pixels({0, 0})));
    Tap({0, 0});
    Tap({300, 0});
    EXPECT_EQ(heard, "window beside ");
    EXPECT_TRUE(UiIntent::IsMeant(Pixels({600, 0}))) << "nothing is there";
    wait(30);
    Tap({0, 0});
    Tap({0, 0});
    EXPECT_EQ(heard, "window beside below below ");
}

TEST_F(Interface, ADoubleClickDoesNotSwitchBack) {
    UiIntent::SetSecondsToSee(0.4);
    Ref<UiToggle> toggle = AddBox("toggle", {0, 0}, 1)->AddComponent<UiToggle>();
    Ref<UiButton> button = AddBox("button", {300, 0}, 1)->AddComponent<UiButton>();
    Fill(button, "switches", true);
    bool isOpen = false;
    button->Clicked.Add({button, [&] { isOpen = !isOpen; }});
    for (bool isOn : {true, false}) {
        for (int frame = 0; frame < 30; ++frame) RunFrame();
        for (Vector2 place : {Vector2(0, 0), {0, 0}, {300, 0}, {300, 0}}) Tap(place);
        EXPECT_EQ(toggle->IsChosen(), isOn);
        EXPECT_EQ(isOpen, isOn);
    }
}

TEST_F(Interface, AWindowThePlayerOpenedTakesTapsAtOnceExceptAtTheClick) {
    UiIntent::SetSecondsToSee(0.4);
    auto wait = [](int frames) {
        for (int i = 0; i < frames; ++i) RunFrame();
    };
    Ref<Node> window = Node::Create("window", root);
    AddBox("same", {0, 0}, 5, window);
    AddBox("beside", {300, 0}, 5, window);
    Ref<UiTouchBox> opener = AddBox("open", {0, 0}, 1);
    opener->Clicked.Add({opener, [=] { window->SetActive(true); }});
    enum Way { Opened, OpenedByKey, OpenedByItself, OpenedWithNews, OpenedFromTheBoard };
    for (Way way : {Opened, OpenedByKey, OpenedByItself, OpenedWithNews, OpenedFromTheBoard}) {
        window->SetActive(false);
        wait(60);
        heard.clear();
        if (way == OpenedByKey) {
            inject::Key("Escape", true);
            RunFrame();
            inject::Key("Escape", false);
            RunFrame();
        } else if (way != OpenedByItself) {
            Tap({0, 0});
        }
        window->SetActive(true);
        if (way == OpenedWithNews) UiIntent::RenewUnasked(*window, 0.8);
        if (way == OpenedFromTheBoard) {
            window->SetActive(false);
            Tap({0, 300});
            window->SetActive(true);
        }
        heard.clear();
        Tap({0, 0});
        Tap({300, 0});
        EXPECT_EQ(heard, way == Opened ? "beside " : way == OpenedByKey ? "same beside " : "") << way;
        wait(30);
        heard.clear();
        Tap({300, 0});
        EXPECT_EQ(heard, way == OpenedWithNews ? "" : "beside ") << way;
    }
}

TEST_F(Interface, AWidgetAtTheAddressOfAClickedOneCountsAsNew) {
    UiIntent::SetSecondsToSee(0.4);
    Ref<UiTouchBox> answer = AddBox("answer", {0, 0}, 1);
    answer->Clicked.Add({answer, [=] { Destroy(answer->GetNode()); }});
    for (int i = 0; i < 30; ++i) RunFrame();
    Tap({0, 0});
    for (int i = 0; i < 5; ++i) AddBox("ticket", {float(i) * 100 - 200, 300}, 1);
    for (int i = 0; i < 5; ++i) Tap({float(i) * 100 - 200, 300});
    EXPECT_EQ(heard, "answer ticket ticket ticket ticket ticket ");
}

TEST_F(Interface, AWidgetChangedByItsClickTakesTapsOnceItCanBeRead) {
    UiIntent::SetSecondsToSee(0.4);
    Ref<UiTouchBox> ticket = AddBox("ticket", {0, 0}, 1);
    AddBox("beside", {300, 0}, 1);
    ticket->Clicked.Add({ticket, [=] { UiIntent::Renew(*ticket->GetNode()); }});
    auto wait = [](int frames) {
        for (int i = 0; i < frames; ++i) RunFrame();
    };
    wait(30);
    Tap({0, 0});
    Tap({40, 40});
    EXPECT_EQ(heard, "ticket ") << "its other end is protected, too";
    wait(10);
    Tap({300, 0});
    UiIntent::RenewAll();
    wait(12);
    Tap({0, 0});
    EXPECT_EQ(heard, "ticket beside ticket ") << "changes elsewhere don't restart the delay";
}

TEST_F(Interface, AListStoppedByATapDoesNotClickTheRowThere) {
    UiIntent::SetSecondsToSee(0.4);
    Ref<Node> view = AddView();
    Ref<UiGrid> grid = AddList(view);
    for (int i = 0; i < 30; ++i) AddBox("item", {0, 0}, 1, grid->GetNode());
    Ref<UiScrollView> scroll = view->AddComponent<UiScrollView>();
    for (int i = 0; i < 30; ++i) RunFrame();
    Touch({0, -100}, TouchPhase::Began);
    Touch({0, 100}, TouchPhase::Moved);
    Touch({0, 100}, TouchPhase::Ended);
    ASSERT_TRUE(scroll->IsGliding());
    Tap({0, 0});
    Tap({0, 0});
    EXPECT_EQ(heard, "");
    Tap({0, 100});
    EXPECT_EQ(heard, "item ");
}

TEST_F(Interface, QuickTapsSideBySideCountButNoneReachesAWindowJustOpened) {
    UiIntent::SetSecondsToSee(0.4);
    auto wait = [](int frames) {
        for (int i = 0; i < frames; ++i) RunFrame();
    };
    AddBox("left", {-350, 0}, 1);
    AddBox("right", {-250, 0}, 1);
    wait(60);
    Tap({-320, 0});
    Tap({-280, 0});
    EXPECT_EQ(heard, "left right ") << "they are next to each other";

    wait(60);
    heard.clear();
    Ref<UiTouchBox> answer = AddBox("answer", {0, 300}, 5), opener = AddBox("open", {0, 300}, 1);
    answer->GetNode()->SetActive(false);
    opener->Clicked.Add({opener, [=] { answer->GetNode()->SetActive(true); }});
    wait(60);
    Touch({0, 300}, TouchPhase::Began);
    Touch({0, 300}, TouchPhase::Ended);
    frameclock::SetFixedStep(0.6);
    Touch({0, 300}, TouchPhase::Began);
    frameclock::SetFixedStep(1 / 60.0);
    Touch({0, 300}, TouchPhase::Ended);
    EXPECT_EQ(heard, "open ") << "the window opened slowly, and the second click came in the meantime";
}

TEST_F(Interface, AMovedWidgetTakesTapsAtOnceOnlyIfAClickHasJustShownIt) {
    UiIntent::SetSecondsToSee(0.4);
    auto wait = [](int frames) {
        for (int i = 0; i < frames; ++i) RunFrame();
    };
    AddBox("click", {-400, 0}, 1);
    Ref<Node> row = AddBox("row", {300, 0}, 1)->GetNode();
    enum Way { Known, New, Unasked, UnaskedWithoutClick };
    for (Way way : {Known, New, Unasked, UnaskedWithoutClick}) {
        if (way == New) row->SetActive(false);
        wait(60);
        if (way != UnaskedWithoutClick) Tap({-400, 0});
        if (way == New) row->SetActive(true);
        if (way >= Unasked) UiIntent::RenewUnasked(*row, 0.8);
        UiIntent::RenewMoved(*row);
        if (way == UnaskedWithoutClick) wait(30);
        heard.clear();
        Tap({300, 0});
        EXPECT_EQ(heard, way == New ? "row " : "") << way;
    }
}

TEST_F(Interface, WidgetsThatMoveUnderTheFingerIgnoreTapsAtFirst) {
    UiIntent::SetSecondsToSee(0.4);
    Ref<UiLine> line = Node::Create("line", root)->AddComponent<UiLine>();
    Fill(line, "pivot", 0.f);
    Ref<UiGrid> grid = AddList(root);
    auto wait = [] {
        for (int i = 0; i < 30; ++i) RunFrame();
    };
    auto check = [&](auto layout, Vector2 place) {
        heard.clear();
        Ref<Node> first = AddBox("first", {0, 0}, 1, layout->GetNode())->GetNode();
        AddBox("second", {0, 0}, 1, layout->GetNode());
        for (bool isFirstThere : {true, false}) {
            first->SetActive(isFirstThere);
            layout->Reposition();
            Tap(place);
            EXPECT_EQ(heard, isFirstThere ? "" : "first ");
            wait();
            Tap(place);
            wait();  // otherwise it would be a double click
        }
        EXPECT_EQ(heard, "first second ");
        DestroyNow(layout->GetNode());
    };
    check(line, {50, 0});
    check(grid, {0, 0});
}

TEST_F(Interface, TheMouseHoversOnlyWhileInputIsNotIgnored) {
    Ref<UiTouchBox> box = AddBox("box", {0, 0}, 1);
    box->Hovered.Add({box, [](bool isOver) { heard += isOver ? "over " : "out "; }});
    inject::Mouse(Pixels({0, 0}), false);
    for (bool ignores : {false, true, false}) {
        UiEvents::IgnoreAll(ignores);
        for (int i = 0; i < 3; ++i) RunFrame();
    }
    EXPECT_EQ(heard, "over out over ");
}

TEST_F(Interface, AHandlerMayDestroyItsWidget) {
    Ref<UiButton> button = Add("button", {0, 0}, {100, 100})->AddComponent<UiButton>();
    button->AddComponent<UiTouchBox>();
    button->Clicked.Add({root, [button] {
                             heard += UiEvents::Reporting() == button && UiEvents::IsByFinger() ? "finger"
                                                                                                : "code";
                             DestroyNow(button->GetNode());
                         }});
    RunFrame();
    Tap({0, 0});
    EXPECT_EQ(heard, "finger");
    EXPECT_FALSE(button);

    // The template's handler comes first; the widget's own events are still raised, without listeners.
    Ref<UiTouchBox> box = AddBox("box", {0, 0}, 1);
    for (const char* field : {"onClick", "onPress"}) {
        Bindings bindings;
        bindings.Add(Node::Create("destroyer")->AddComponent<Destroyer>(), "Destroy");
        Fill(field == std::string("onClick") ? box : AddBox("box", {300, 0}, 1), field, bindings);
    }
    RunFrame();
    Tap({0, 0});
    Tap({300, 0});
    EXPECT_EQ(heard, "finger destroyed destroyed");
    SetText(nullptr, "none");
    SetUsable(button, true);
}

TEST_F(Interface, TogglesOfAGroupSwitchEachOtherOff) {
    std::vector<Ref<UiToggle>> toggles;
    for (float x : {0.f, 200.f}) {
        Ref<UiToggle> toggle = Add("toggle", {x, 0}, {100, 100})->AddComponent<UiToggle>();
        toggle->AddComponent<UiTouchBox>();
        toggle->SetGroup(3);
        toggle->Changed.Add({toggle, [x](bool on) { heard += std::to_string(int(x)) + (on ? "+" : "-"); }});
        toggles.push_back(toggle);
    }
    RunFrame();
    Tap({0, 0});
    Tap({200, 0});
    Tap({200, 0});
    EXPECT_EQ(heard, "0+0-200+");
    toggles[1]->Set(false, false);
    EXPECT_EQ(heard, "0+0-200+");
    toggles[0]->SetEnabled(false);
    Tap({0, 0});
    EXPECT_FALSE(toggles[0]->IsChosen());

    // A screen is set up before it is shown; another one keeps its choice.
    toggles[1]->Set(true);
    Ref<Node> screen = Node::CreateInactive("screen", root);
    Ref<UiToggle> first = Node::Create("first", screen)->AddComponent<UiToggle>();
    Ref<UiToggle> second = Node::Create("second", screen)->AddComponent<UiToggle>();
    for (Ref<UiToggle> toggle : {first, second}) {
        toggle->SetGroup(3);
        toggle->Set(true);
    }
    screen->SetActive(true);
    EXPECT_FALSE(first->IsChosen());
    EXPECT_TRUE(second->IsChosen() && toggles[1]->IsChosen());
}

TEST_F(Interface, AnchorsFollowTheWindow) {
    Ref<UiWidget> bar = Add("bar", {0, 0}, {100, 80});
    Ref<UiAnchor> anchor = bar->AddComponent<UiAnchor>();
    anchor->left = UiAnchorEdge{nullptr, 0, 20};
    anchor->right = UiAnchorEdge{nullptr, 1, -20};
    anchor->top = UiAnchorEdge{nullptr, 1, -10};
    Ref<UiWidget> fill = Add("fill", {0, 0}, {100, 80}, 0, bar->GetNode());
    Ref<UiProgressBar> share = bar->AddComponent<UiProgressBar>();
    Fill(share, "fill", fill);
    share->SetValue(0.5f);
    Ref<UiWidget> tip = Add("tip", {0, 0}, {50, 50});
    tip->AddComponent<UiAnchor>()->top = UiAnchorEdge{bar->GetNode(), 0, -5};
    RunFrame();
    EXPECT_EQ(bar->Size(), Vector2(2520, 80));
    EXPECT_EQ(bar->GetNode()->LocalPosition(), Vector3(0, 670));
    EXPECT_EQ(tip->GetNode()->LocalPosition(), Vector3(0, 600));
    Screen::Resize(960, 720);
    RunFrame();
    EXPECT_EQ(bar->Size(), Vector2(1880, 80));
    EXPECT_EQ(fill->Size(), Vector2(940, 80));
    Screen::Resize(600, 720);
    RunFrame();
    EXPECT_EQ(bar->Size(), Vector2(1880, 80)) << "still as wide as a page";
    EXPECT_EQ(bar->GetNode()->LocalPosition(), Vector3(0, 1102));
    Screen::Resize(1280, 720);
}

TEST_F(Interface, APanelKeepsItsPartsInTheSafeArea) {
    Ref<Node> safe = Node::Create("safe", root);
    Ref<UiPanel> panel = safe->AddComponent<UiPanel>();
    panel->SetClipping(UiClipping::Constrain);
    Ref<UiAnchor> anchor = safe->AddComponent<UiAnchor>();
    anchor->left = UiAnchorEdge{nullptr, 0, 90};
    anchor->right = UiAnchorEdge{nullptr, 1, -30};
    anchor->bottom = UiAnchorEdge{nullptr, 0, 0};
    anchor->top = UiAnchorEdge{nullptr, 1, 0};
    Ref<UiWidget> button = Add("button", {0, 0}, {100, 100}, 0, safe);
    Ref<UiAnchor> corner = button->AddComponent<UiAnchor>();
    corner->left = corner->bottom = UiAnchorEdge{};
    corner->Apply();
    EXPECT_EQ(panel->Region(), Rect(-1190, -720, 2440, 1440));
    EXPECT_EQ(button->GetNode()->LocalPosition(), Vector3(-1140, -670));
    anchor->left->offset = 0;
    corner->Apply();
    EXPECT_EQ(button->GetNode()->LocalPosition(), Vector3(-1230, -670))
        << "in the same frame, with a different notch";
}

TEST_F(Interface, AWidgetKeepsItsAspect) {
    Ref<UiWidget> picture = Add("picture", {0, 0}, {300, 200});
    picture->SetAspect(UiAspect::ByWidth);
    Ref<UiAnchor> anchor = picture->AddComponent<UiAnchor>();
    anchor->left = UiAnchorEdge{nullptr, 0, 980};
    anchor->right = UiAnchorEdge{nullptr, 1, -980};
    anchor->top = UiAnchorEdge{nullptr, 1, 0};
    anchor->Apply();
    EXPECT_EQ(picture->Size(), Vector2(600, 400));
    EXPECT_EQ(picture->GetNode()->LocalPosition(), Vector3(0, 520)) << "immediately below the upper edge";
    picture->SetAspect(UiAspect::ByHeight, 0.5f);
    EXPECT_EQ(picture->Size(), Vector2(200, 400));
}

TEST_F(Interface, BarsCanBeSetBeforeTheyWake) {
    Ref<Node> node = Node::CreateInactive("bar", root);
    Ref<UiWidget> fill = Add("fill", {-100, 0}, {200, 20}, 0, node);
    fill->SetPivot({0, 0.5f});
    node->AddComponent<UiTouchBox>()->SetRect({-100, -10, 200, 20});
    Ref<UiSlider> slider = node->AddComponent<UiSlider>();
    Fill(slider, "fill", fill);
    slider->SetSteps(5);
    SetValue(slider, 0.6f);
    node->SetActive(true);
    EXPECT_EQ(fill->Size(), Vector2(100, 20));
    RunFrame();
    Tap({45, 0});
    EXPECT_EQ(slider->Value(), 0.75f);
    EXPECT_EQ(fill->Size(), Vector2(150, 20));
}

TEST_F(Interface, APictureRepeatsBeyondItsEdges) {
    Recorder painter;
    Ref<UiPicture> strip = Add<UiPicture>("strip", {0, 0}, {100, 200});
    strip->SetTexture(Make<Texture>(Image(4, 4)));
    strip->SetArea({0, 5.75f, 1, 0.5f});
    strip->Draw(painter);
    ASSERT_EQ(painter.parts.size(), 2u);
    EXPECT_EQ(painter.parts[0], std::pair(Rect(0, 0.75f, 1, 0.25f), Rect(-50, 0, 100, 100)));
    EXPECT_EQ(painter.parts[1], std::pair(Rect(0, 0, 1, 0.25f), Rect(-50, -100, 100, 100)));
}

TEST_F(Interface, RemovedWidgetsFadeAndSinkForAMoment) {
    Ref<Node> view = Add("view", {0, 0}, {400, 400})->GetNode();
    Ref<UiPicture> page = Add<UiPicture>("page", {0, 100}, {100, 100}, 0, view);
    Ref<UiPicture> held = Add<UiPicture>("held", {0, 0}, {100, 100}, 0, view);
    held->AddComponent<UiAnchor>()->top = UiAnchorEdge{nullptr, 1, 0};
    for (const Ref<UiPicture>& each : {page, held}) each->SetTexture(Texture::MakeWhite());
    UiAfterimage::Leave(view);
    EXPECT_EQ(root->ChildCount(), 1) << "nobody has seen it yet";
    RunFrame();
    float unit = view->WorldScale().y, top = held->GetNode()->Position().y;
    UiAfterimage::Leave(view);
    DestroyNow(view);
    EXPECT_EQ(UiBoundsOf(*root, *root)->width, 0) << "it takes no room";
    auto draw = [] {
        Recorder painter;
        Stage::Get().Draw(painter, *Camera::All().front());
        return painter.seen;
    };
    auto seen = draw();
    ASSERT_EQ(seen.size(), 2u);
    EXPECT_NEAR(seen[1].first, 100 * unit, 1e-4f);
    EXPECT_EQ(seen[1].second, 1);
    for (int i = 0; i < 6; ++i) RunFrame();
    seen = draw();
    ASSERT_EQ(seen.size(), 2u);
    EXPECT_NEAR(seen[0].first, top, 1e-4f)
        << "widgets that are anchored to the edge of the screen don't sink";
    EXPECT_LT(seen[1].first, 85 * unit);
    EXPECT_GT(seen[1].first, 60 * unit);
    EXPECT_NEAR(seen[1].second, 0.5f, 0.15f);
    for (int i = 0; i < 10; ++i) RunFrame();
    EXPECT_TRUE(draw().empty());
    EXPECT_EQ(root->ChildCount(), 0);
}

TEST_F(Interface, BarsFillGraduallyButAreRightWhenTheyAppear) {
    Ref<UiWidget> fill = Add("fill", {0, 0}, {100, 20});
    Ref<Node> node = Add("bar", {0, 0}, {100, 20})->GetNode();
    Ref<UiProgressBar> bar = node->AddComponent<UiProgressBar>();
    Fill(bar, "fill", fill);
    Fill(bar, "seconds", 0.5f);
    RunFrame();
    bar->SetValue(0.2f);
    EXPECT_NEAR(fill->Size().x, 20, 0.1f);
    for (int i = 0; i < 5; ++i) RunFrame();
    bar->SetValue(1);
    EXPECT_NEAR(fill->Size().x, 20, 0.1f);
    for (int i = 0; i < 10; ++i) RunFrame();
    EXPECT_GT(fill->Size().x, 30);
    EXPECT_LT(fill->Size().x, 95);
    EXPECT_EQ(bar->Value(), 1);
    node->SetActive(false);
    node->SetActive(true);
    EXPECT_NEAR(fill->Size().x, 100, 0.1f);
}

TEST_F(Interface, LabelsKnowTheAreaAndTheLinksOfTheirText) {
    Ref<UiLabel> label = Add<UiLabel>("label", {0, 0}, {800, 300});
    Ref<UiTouchBox> box = label->AddComponent<UiTouchBox>();
    std::string* link = &heard;
    box->Clicked.Add({box, [=] { *link += label->LinkUnderFinger() + "."; }});
    label->SetText("Read [link=terms]our terms[/link]");
    box->FitToText();
    EXPECT_EQ(box->LocalRect().width, label->Layout().Size().x);
    RunFrame();
    float right = label->Layout().Size().x / 2;
    Tap({right - 10, 0});
    Tap({10 - right, 0});
    Tap({right + 10, 0});
    EXPECT_EQ(heard, "terms..") << "the third tap missed the text";

    label->SetColor(Color::FromBytes(200, 0, 0, 128));
    EXPECT_EQ(label->Style().color, Color::FromBytes(200, 0, 0));
    EXPECT_EQ(label->GetColor(), Color::FromBytes(200, 0, 0, 128));
}

TEST_F(Interface, LabelsShrinkOnlyAsLongAsTheyCanBeRead) {
    Ref<UiLabel> label = Add<UiLabel>("label", {0, 0}, {260, 50});
    TextStyle style;
    style.size = 40;
    label->SetStyle(style);
    LogCapture log;
    for (auto [text, low, high] : {std::tuple("Bubbles", 40, 40), {"Bubble machine", 28, 39}}) {
        label->SetText(text);
        EXPECT_GE(label->Layout().Style().size, low) << text;
        EXPECT_LE(label->Layout().Style().size, high) << text;
    }
    EXPECT_EQ(log.Text(), "");

    label->SetText("[ffc234]Große[-] Blasenmaschine");
    size_t shown = label->Layout().Glyphs().size();
    EXPECT_EQ(label->Layout().Style().size, 28);
    EXPECT_GT(shown, 8u);
    EXPECT_LT(shown, 20u);
    EXPECT_LE(label->Layout().Size().x, 260.5f);
    EXPECT_TRUE(log.Has("there is no room in root/label for \"[ffc234]Große[-] Blasenmaschine\""))
        << log.Text();
    label->SetText("דרקון כחול גדול ונחמד");
    EXPECT_GT(label->Layout().Glyphs().size(), 8u) << "Hebrew is cut at its end, too";

    style.size = 20;  // small on purpose
    label->SetStyle(style);
    EXPECT_EQ(label->Layout().Style().size, 20);
}

TEST_F(Interface, GridsPlaceActiveChildrenAndListsScroll) {
    Ref<Node> view = AddView();
    Ref<UiGrid> grid = AddList(view);
    for (int i = 0; i < 10; ++i) AddBox("item", {0, 0}, 1, grid->GetNode());
    grid->GetNode()->Child(0)->SetActive(false);
    auto turning =
        Add("rays", {0, 0}, {100, 100}, 0, grid->GetNode()->Child(1))->AddComponent<RotationTween>();
    turning->from = turning->to = 45;
    turning->loop = TweenLoop::Loop;
    Ref<UiScrollView> scroll = view->AddComponent<UiScrollView>();
    scroll->DragStarted.Add({scroll, [] { heard += "drag "; }});
    RunFrame();
    EXPECT_EQ(grid->GetNode()->Child(3)->LocalPosition(), Vector3(0, -200));
    EXPECT_FLOAT_EQ(scroll->Amount(), 0);
    EXPECT_EQ(grid->GetNode()->Child(1)->ToWorld({0, 50}), root->ToWorld({0, 200}))
        << "the first item is at the top";
    scroll->SetAmount(1);
    EXPECT_EQ(grid->GetNode()->Child(9)->ToWorld({0, -50}), root->ToWorld({0, -200}));
    scroll->ResetPosition();
    Touch({0, 20}, TouchPhase::Began);
    Touch({0, 150}, TouchPhase::Moved);
    EXPECT_TRUE(scroll->IsDragged());
    Touch({0, 150}, TouchPhase::Held);
    Touch({0, 150}, TouchPhase::Ended);
    EXPECT_EQ(heard, "drag ") << "a drag isn't a click";
    EXPECT_TRUE(scroll->IsGliding());
    Tap({0, 20});
    EXPECT_EQ(heard, "drag ") << "a tap stops it";
    EXPECT_FALSE(scroll->IsGliding());
    Tap({0, 20});
    EXPECT_EQ(heard, "drag item ");
    heard.clear();
    Touch({0, 20}, TouchPhase::Began);
    Touch({0, 150}, TouchPhase::Moved);
    Touch({0, 170}, TouchPhase::Ended);
    for (int i = 0; i < 200; ++i) RunFrame();
    EXPECT_GT(scroll->Amount(), 0.2f);
    EXPECT_LE(scroll->Amount(), 1.f);
    scroll->SetAmount(0);
    RunFrame();
    float start = grid->GetNode()->LocalPosition().y;
    for (float beyond : {0, 50}) {
        scroll->MoveBy(-beyond);
        Tap({0, 20});
        for (int i = 0; i < 60; ++i) RunFrame();
        EXPECT_NEAR(grid->GetNode()->LocalPosition().y, start, 1) << "a tap leaves it at its start";
    }

    inject::Mouse(Pixels({0, 20}), false);
    for (auto [notches, amount] : {std::pair(20.f, 0.f), {-1.f, 0.3f}, {-20.f, 1.f}}) {
        inject::Wheel(notches, 0.5f);  // two fingers on a touchpad drift sideways
        RunFrame();
        EXPECT_FLOAT_EQ(scroll->Amount(), amount) << notches;
    }
}

TEST_F(Interface, AListInARowFollowsTheWheelAndTwoFingersOnATouchpad) {
    Ref<Node> view = AddView();
    Ref<UiGrid> grid = AddList(view);
    grid->SetPerLine(0);
    for (int i = 0; i < 8; ++i) AddBox("item", {0, 0}, 1, grid->GetNode());
    Ref<UiScrollView> scroll = view->AddComponent<UiScrollView>();
    Fill(scroll, "horizontal", true);
    RunFrame();
    inject::Mouse(Pixels({20, 0}), false);
    struct Turn {
        float up, right, amount;
    };
    for (auto [up, right, amount] : {Turn{0, 1, 0.25f}, {-1, 0, 0.5f}, {0, -1, 0.25f}, {1, 0, 0}}) {
        inject::Wheel(up, right);
        RunFrame();
        EXPECT_FLOAT_EQ(scroll->Amount(), amount) << up << " " << right;
    }
}

TEST_F(Interface, AListGlidesEquallyFarAtAnyFrameRate) {
    Ref<Node> view = AddView();
    Ref<UiGrid> grid = AddList(view);
    for (int i = 0; i < 30; ++i) AddBox("item", {0, 0}, 1, grid->GetNode());
    Ref<UiScrollView> scroll = view->AddComponent<UiScrollView>();
    auto glide = [&](double frame, double firstFrame) {
        scroll->ResetPosition();
        RunFrame();
        Touch({0, -150}, TouchPhase::Began);
        int steps = int(std::round(0.2 / frame));
        frameclock::SetFixedStep(frame);
        for (int i = 1; i <= steps; ++i) Touch({0, -150 + 300 * float(i) / float(steps)}, TouchPhase::Moved);
        Touch({0, 150}, TouchPhase::Ended);
        frameclock::SetFixedStep(firstFrame);
        RunFrame();
        EXPECT_TRUE(scroll->IsGliding());  // a tap stops it, and doesn't select the row under the finger
        frameclock::SetFixedStep(1 / 60.0);
        for (int i = 0; i < 300; ++i) RunFrame();
        return scroll->Amount();
    };
    float usual = glide(1 / 60.0, 1 / 60.0);
    EXPECT_GT(usual, 0.1f);
    EXPECT_LT(usual, 0.5f);
    for (double frame : {1 / 20.0, 1 / 144.0}) EXPECT_NEAR(glide(frame, frame) / usual, 1, 0.1f) << frame;
    EXPECT_NEAR(glide(1 / 60.0, 1) / usual, 1, 0.1f);
}

TEST_F(Interface, AnIconAndItsNumberAreCentred) {
    Ref<Node> line = Node::Create("line", root);
    Fill(line->AddComponent<UiLine>(), "room", 200.f);
    Ref<UiWidget> icon = Add("icon", {0, 7}, {40, 40}, 0, line),
                  number = Add("number", {0, 0}, {50, 40}, 0, line);
    Add("hidden", {0, 0}, {500, 40}, 0, line)->GetNode()->SetActive(false);
    RunFrame();
    EXPECT_EQ(icon->GetNode()->LocalPosition(), Vector3(-30, 7));
    EXPECT_EQ(number->GetNode()->LocalPosition(), Vector3(25, 0));
    number->SetSize({350, 40});
    RunFrame();
    EXPECT_EQ(line->LocalScale(), Vector3(0.5f, 0.5f, 1)) << "everything in half the space";
}

TEST_F(Interface, WidgetsBelowAHiddenOneMoveUp) {
    Ref<Node> line = Node::Create("line", root);
    Fill(line->AddComponent<UiLine>(), "vertical", true);
    Fill(line->GetComponent<UiLine>(), "pivot", 0.f);
    Ref<Node> high = Add("high", {3, 0}, {40, 100}, 0, line)->GetNode(),
              low = Add("low", {5, 0}, {40, 60}, 0, line)->GetNode();
    RunFrame();
    EXPECT_EQ(high->LocalPosition(), Vector3(3, -50));
    EXPECT_EQ(low->LocalPosition(), Vector3(5, -140));
    high->SetActive(false);
    RunFrame();
    EXPECT_EQ(low->LocalPosition(), Vector3(5, -30));
}

TEST_F(Interface, AFewCellsAreCentredInTheirList) {
    Ref<Node> view = AddView();
    Ref<UiGrid> grid = AddList(view);
    Ref<Node> first = AddBox("item", {0, 0}, 1, grid->GetNode())->GetNode();
    Ref<UiScrollView> scroll = view->AddComponent<UiScrollView>();
    Fill(scroll, "centered", true);
    Fill(scroll, "margin", 20.f);
    RunFrame();
    EXPECT_EQ(first->Position(), root->Position());
    for (int i = 0; i < 9; ++i) AddBox("item", {0, 0}, 1, grid->GetNode());
    grid->Reposition();
    RunFrame();
    EXPECT_EQ(first->ToWorld({0, 70}), root->ToWorld({0, 200}))
        << "if there are many, the first one is at the top";
}

TEST_F(Interface, ALongListShowsOnlyNearbyCells) {
    Ref<Node> view = AddView();
    Ref<UiGrid> grid = AddList(view);
    for (int i = 0; i < 200; ++i) AddBox(i == 150 ? "far" : "item", {0, 0}, 1, grid->GetNode());
    Ref<UiScrollView> scroll = view->AddComponent<UiScrollView>();
    auto seen = [&] {
        int count = 0;
        for (Ref<Node> cell : grid->GetNode()->Children()) count += cell->IsInSight();
        return count;
    };
    RunFrame();
    EXPECT_GE(seen(), 4);
    EXPECT_LE(seen(), 8);
    Ref<Node> far = grid->GetNode()->Child(150);
    scroll->MoveBy(15000);
    RunFrame();
    EXPECT_TRUE(far->IsInSight());
    EXPECT_LE(seen(), 8);
    Tap(Vector2(root->ToLocal(far->Position())));
    EXPECT_EQ(heard, "far ");
    float place = grid->GetNode()->LocalPosition().y;
    DestroyNow(grid->GetNode()->Child(199));
    grid->Reposition();
    RunFrame();
    EXPECT_EQ(grid->GetNode()->LocalPosition().y, place) << "a list that was scrolled keeps its position";
    for (int i = 198; i >= 100; --i) grid->GetNode()->Child(i)->SetActive(false);
    grid->Reposition();
    for (int i = 0; i < 60; ++i) RunFrame();
    EXPECT_FLOAT_EQ(scroll->Amount(), 1) << "unless none of it would be visible";
    EXPECT_TRUE(grid->GetNode()->Child(99)->IsInSight());
    view->GetComponent<UiPanel>()->SetClipping(UiClipping::None);
    RunFrame();
    EXPECT_EQ(seen(), 199);
}

TEST_F(Interface, AScrollBarShowsAndMovesItsList) {
    Ref<Node> view = AddView();
    Ref<UiWidget> text = Add("text", {0, 0}, {200, 1600}, 0, view), track = Add("bar", {150, 0}, {40, 400}),
                  knob = Add("knob", {0, 0}, {40, 40}, 1, track->GetNode());
    track->AddComponent<UiTouchBox>();
    Ref<UiScrollBar> bar = track->AddComponent<UiScrollBar>();
    Fill(bar, "knob", knob);
    Ref<UiScrollView> scroll = view->AddComponent<UiScrollView>();
    Fill(scroll, "bar", bar);
    scroll->Awake();
    RunFrame();
    EXPECT_EQ(knob->Size().y, 100) << "a quarter is visible";
    EXPECT_EQ(knob->GetNode()->LocalPosition(), Vector3(0, 150));
    Touch({150, 150}, TouchPhase::Began);
    Touch({150, 0}, TouchPhase::Moved);
    Touch({150, 0}, TouchPhase::Ended);
    EXPECT_FLOAT_EQ(scroll->Amount(), 0.5f);
    EXPECT_EQ(knob->GetNode()->LocalPosition(), Vector3(0, 0));
    Touch({150, 0}, TouchPhase::Began);
    Touch({150, -500}, TouchPhase::Moved);
    Touch({150, -300}, TouchPhase::Moved);
    EXPECT_FLOAT_EQ(scroll->Amount(), 1) << "the knob stays at the end until the finger returns";
    Touch({150, -75}, TouchPhase::Moved);
    EXPECT_FLOAT_EQ(scroll->Amount(), 0.75f);
    Touch({150, -75}, TouchPhase::Ended);
    text->SetSize({200, 300});
    scroll->ContentChanged();
    RunFrame();
    EXPECT_FALSE(track->GetNode()->IsActiveSelf());
}

TEST_F(Interface, ADragEndsWithAPageCentred) {
    Ref<Node> view = Node::Create("view", root);
    Ref<UiPanel> panel = view->AddComponent<UiPanel>();
    panel->SetClipping(UiClipping::Clip);
    panel->SetRegion({-200, -100, 400, 200});
    Ref<UiGrid> grid = Node::Create("grid", view)->AddComponent<UiGrid>();
    grid->SetCellSize({400, 200});
    std::vector<Ref<Node>> pages;
    for (int i = 0; i < 4; ++i) {
        Ref<UiTouchBox> page = AddBox("page", {0, 0}, 1, grid->GetNode());
        page->GetComponent<UiWidget>()->SetSize({400, 200});
        pages.push_back(page->GetNode());
    }
    Ref<UiScrollView> scroll = view->AddComponent<UiScrollView>();
    Fill(scroll, "horizontal", true);
    Ref<UiCenterOnChild> center = grid->AddComponent<UiCenterOnChild>();
    center->Finished.Add({center, [&](Ref<Node> page) { heard += std::to_string(page->ChildIndex()); }});
    RunFrame();
    auto middle = [&](int page) { return root->ToLocal(pages[size_t(page)]->Position()); };
    EXPECT_EQ(middle(0), Vector3(0, 0));
    center->CenterOn(pages[2], 100);
    for (int i = 0; i < 5; ++i) RunFrame();
    EXPECT_EQ(heard, "2");
    EXPECT_EQ(middle(2), Vector3(0, 0));
    Touch({100, 0}, TouchPhase::Began);
    for (int x : {60, 20, -20}) Touch({float(x), 30}, TouchPhase::Moved);
    Touch({-20, 30}, TouchPhase::Ended);
    for (int i = 0; i < 60; ++i) RunFrame();
    EXPECT_EQ(heard, "23") << "a flick is enough for the next page";
    EXPECT_EQ(middle(3), Vector3(0, 0));
    center->CenterOn(pages[2]);
    for (int i = 0; i < 8; ++i) RunFrame();
    Tap({0, 0});
    for (int i = 0; i < 60; ++i) RunFrame();
    EXPECT_EQ(middle(2), Vector3(0, 0)) << "a tap doesn't keep it between two pages";
    center->CenterOn(pages[3], 100);
    for (int i = 0; i < 5; ++i) RunFrame();
    pages[0]->SetActive(false);
    grid->Reposition();
    for (int i = 0; i < 60; ++i) RunFrame();
    EXPECT_EQ(middle(3), Vector3(0, 0)) << "without the first page, the others move up";
}

TEST_F(Interface, FieldsAcceptTypedText) {
    Ref<UiLabel> label = Add<UiLabel>("field", {0, 0}, {300, 60});
    Ref<Node> node = label->GetNode();
    node->AddComponent<UiTouchBox>();
    Ref<UiInput> input = node->AddComponent<UiInput>();
    Fill(input, "label", label);
    input->SetLimit(4);
    input->Changed.Add({input, [input] { heard += input->Value() + " "; }});
    RunFrame();
    inject::Text("no");
    RunFrame();
    EXPECT_EQ(input->Value(), "") << "without the focus";
    Tap({0, 0});
    EXPECT_TRUE(input->HasFocus());
    inject::Text("Füßen");
    RunFrame();
    EXPECT_EQ(input->Value(), "Füße");
    for (const char* key : {"Left", "Backspace", "Backspace"}) {
        inject::Key(key, true);
        RunFrame();
        inject::Key(key, false);
        RunFrame();
    }
    EXPECT_EQ(input->Value(), "Fe");
    Tap({label->TextRect().x + 2, 0});
    inject::Text("öa");
    RunFrame();
    EXPECT_EQ(input->Value(), "öaFe") << "at the touched position";
    inject::Text("bc");
    RunFrame();
    EXPECT_EQ(input->Value(), "öaFe") << "a full field keeps its text";
    inject::Key("A", true, true);
    RunFrame();
    inject::Text("neu");
    RunFrame();
    EXPECT_EQ(input->Value(), "neu") << "it replaces the whole selection";
    inject::Key("A", true, true);
    inject::Text("שר");
    inject::Key("Right", true);
    inject::Text("ד");
    RunFrame();
    EXPECT_EQ(input->Value(), "שדר") << "Hebrew is read from the right";
    inject::Key("A", true, true);
    inject::Text("कि");
    inject::Key("Left", true);
    inject::Text("x");
    inject::Key("Delete", true);
    RunFrame();
    EXPECT_EQ(input->Value(), "x") << "a vowel sign stays with its letter";
    input->SetValue("Juniper");
    inject::Text("s");
    RunFrame();
    EXPECT_EQ(input->Value(), "Juniper") << "the limit only applies to typed text";
    Tap({500, 500});
    EXPECT_FALSE(input->HasFocus());
    UiEvents::IgnoreAll(true);
    Tap({0, 0});
    EXPECT_FALSE(input->HasFocus());
}

TEST_F(Interface, FieldsForNamesRefuseWhatWouldBeAnEmptyBox) {
    Ref<UiInput> input = Add("field", {0, 0}, {300, 60})->GetNode()->AddComponent<UiInput>();
    input->SetFocus(true);
    for (auto [needsGlyphs, value] : {std::pair(true, "é♥龙"), {false, "é♥龙👨‍👩‍👧ⴰ"}}) {
        Fill(input, "needsGlyphs", needsGlyphs);
        input->SetValue("");
        inject::Composition("é♥龙👨‍👩‍👧ⴰ");
        RunFrame();
        EXPECT_EQ(input->Value(), value);
        inject::Text("é♥龙👨‍👩‍👧ⴰ");
        RunFrame();
        EXPECT_EQ(input->Value(), value);
    }
}

TEST_F(Interface, ComposedTextAppearsWhereItWillBeTyped) {
    Ref<UiLabel> label = Add<UiLabel>("field", {0, 0}, {300, 60});
    Ref<Node> node = label->GetNode();
    node->AddComponent<UiTouchBox>();
    Ref<UiInput> input = node->AddComponent<UiInput>();
    Fill(input, "label", label);
    Fill(input, "marksAll", true);
    input->SetLimit(5);
    input->SetValue("Ann");
    RunFrame();
    Tap({0, 0});
    auto compose = [&](std::string_view text) {
        inject::Composition(text);
        RunFrame();
        return label->Text();
    };
    EXPECT_EQ(compose("xiaolong"), "xiaolong") << "it replaces the selection";
    Tap({label->TextRect().x + 2, 0});
    EXPECT_EQ(label->Text(), "xiaolong") << "the caret of the composition isn't that of the field";
    EXPECT_EQ(input->Value(), "xiaol") << "the value contains the part that fits";
    EXPECT_EQ(compose(""), "Ann") << "after the composition was cancelled";
    inject::Text("소");
    EXPECT_EQ(compose("라"), "소라");
    Tap({500, 500});
    EXPECT_EQ(label->Text(), "소라") << "the last letter of a word is composed until the next one is typed";
    EXPECT_EQ(input->Value(), "소라");
}

TEST_F(Interface, TheFirstFieldHasFocusAndPastesTextAsOneLine) {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0);  // provides a clipboard
    Ref<Node> node = Add("field", {0, 0}, {300, 60})->GetNode();
    node->AddComponent<UiTouchBox>();
    node->SetActive(false);
    Ref<UiInput> input = node->AddComponent<UiInput>();
    Fill(input, "comesFirst", true);
    input->SetLimit(8);
    input->SetValue("old");
    node->SetActive(true);
    for (int frame = 0; frame < 3; ++frame) RunFrame();
    EXPECT_TRUE(input->HasFocus());
    for (auto [copied, value] :
         {std::pair("", "old"), {"\r\n a\t\u200bb\n\n", "olda b"}, {"1234", "olda b12"}}) {
        Device::CopyToClipboard(copied);
        inject::Key("V", true, true);
        inject::Key("V", false);
        for (int frame = 0; frame < 2; ++frame) RunFrame();
        EXPECT_EQ(input->Value(), value);
    }
    Ref<UiTouchBox> button = AddBox("button", {500, 500}, 0);
    button->AddComponent<UiButton>();
    Tap({500, 500});
    EXPECT_TRUE(input->HasFocus()) << "the handler may want more text";
    Tap({-500, 500});
    EXPECT_FALSE(input->HasFocus());
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

TEST_F(Interface, TheFirstPressOnASelectedNameKeepsItSelected) {
    Ref<UiLabel> label = Add<UiLabel>("field", {0, 0}, {300, 60});
    label->AddComponent<UiTouchBox>();
    label->GetNode()->SetActive(false);
    Ref<UiInput> input = label->AddComponent<UiInput>();
    Fill(input, "label", label);
    Fill(input, "comesFirst", true);
    Fill(input, "marksAll", true);
    input->SetValue("old");
    label->GetNode()->SetActive(true);
    for (int frame = 0; frame < 3; ++frame) RunFrame();
    for (const char* value : {"new", "snew"}) {
        Tap({label->TextRect().x + 2, 0});
        inject::Text(input->Value() == "old" ? "new" : "s");
        RunFrame();
        EXPECT_EQ(input->Value(), value);
    }
}

TEST_F(Interface, ReturnSubmitsAFieldUnlessItIsCovered) {
    Ref<Node> node = Add("field", {0, 0}, {300, 60})->GetNode();
    node->AddComponent<UiTouchBox>();
    Bindings submit;
    submit.Add(node->AddComponent<Listener>(), "Hear");
    Fill(node->AddComponent<UiInput>(), "onSubmit", submit);
    auto pressReturn = [] {
        for (bool isDown : {true, false}) {
            inject::Key("Enter", isDown);
            RunFrame();
        }
    };
    RunFrame();
    pressReturn();
    EXPECT_EQ(heard, "sent ") << "even without the focus";
    Tap({0, 0});
    pressReturn();
    EXPECT_EQ(heard, "sent sent ");
    UiIntent::RenewUnasked(*node, 1);
    pressReturn();
    EXPECT_EQ(heard, "sent sent sent ") << "only taps have to wait";
    AddBox("window", {0, 0}, 9);
    RunFrame();
    pressReturn();
    EXPECT_EQ(heard, "sent sent sent ") << "it is covered";
}

TEST_F(Interface, ADropDownListIsClosedByATapElsewhere) {
    Ref<Node> field = Add("field", {0, 0}, {300, 60})->GetNode();
    field->AddComponent<UiTouchBox>();
    Ref<Node> list = Node::Create("list", field);
    list->SetLocalPosition({0, -100});
    list->AddComponent<UiGrid>()->SetCellSize({300, 80});
    list->GetComponent<UiGrid>()->SetPerLine(1);
    Ref<UiTouchBox> item = AddBox("item", {0, 0}, 3, list);
    item->AddComponent<UiLabel>();
    Ref<UiDropDown> choice = field->AddComponent<UiDropDown>();
    Fill(choice, "list", list);
    Fill(choice, "item", item->GetNode());
    choice->Awake();
    choice->SetItems({"one", "two"});
    choice->Changed.Add({choice, [](int index) { heard += std::to_string(index); }});
    RunFrame();
    Tap({0, 0});
    EXPECT_TRUE(list->IsActiveSelf());
    Tap({600, 600});
    EXPECT_FALSE(list->IsActiveSelf());
    Tap({0, 0});
    Tap({0, -180});
    EXPECT_EQ(heard, "1");
    EXPECT_FALSE(list->IsActiveSelf());
}
