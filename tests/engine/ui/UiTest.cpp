#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiAnchor.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiDropDown.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiToggle.h"

namespace {
std::string heard;

/// An interface on a screen of 1280 x 720 pixels: 2 units a pixel, the middle at (0, 0).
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

TEST_F(Interface, TheTopmostBoxTakesTheFinger) {
    AddBox("low", {0, 0}, 1);
    Ref<UiTouchBox> high = AddBox("high", {20, 0}, 2);
    RunFrame();
    Tap({0, 0});
    EXPECT_EQ(heard, "high ");
    high->Clicked.Clear();
    Tap({0, 0});
    EXPECT_EQ(heard, "high ") << "a box that nobody listens to blocks";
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

TEST_F(Interface, AFingerBelongsToTheInterfaceUntilItIsGone) {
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
    EXPECT_EQ(heard, "500 10 -510 ") << "a drag is no click";
    Touch({300, 300}, TouchPhase::Began);
    EXPECT_FALSE(UiEvents::HasTouch(1));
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
}

TEST_F(Interface, AnchorsFollowTheWindow) {
    Ref<UiWidget> bar = Add("bar", {0, 0}, {100, 80});
    Ref<UiAnchor> anchor = bar->AddComponent<UiAnchor>();
    anchor->left = UiAnchorEdge{nullptr, 0, 20};
    anchor->right = UiAnchorEdge{nullptr, 1, -20};
    anchor->top = UiAnchorEdge{nullptr, 1, -10};
    Ref<UiWidget> tip = Add("tip", {0, 0}, {50, 50});
    tip->AddComponent<UiAnchor>()->top = UiAnchorEdge{bar->GetNode(), 0, -5};
    RunFrame();
    EXPECT_EQ(bar->Size(), Vector2(2520, 80));
    EXPECT_EQ(bar->GetNode()->LocalPosition(), Vector3(0, 670));
    EXPECT_EQ(tip->GetNode()->LocalPosition(), Vector3(0, 600));
    Screen::Resize(960, 720);
    RunFrame();
    EXPECT_EQ(bar->Size(), Vector2(1880, 80));
    Screen::Resize(1280, 720);
}

TEST_F(Interface, GridsPlaceActiveChildrenAndListsScroll) {
    Ref<Node> view = Node::Create("view", root);
    Ref<UiPanel> panel = view->AddComponent<UiPanel>();
    panel->SetClipping(UiClipping::Clip);
    panel->SetRegion({-100, -200, 200, 400});
    Ref<UiGrid> grid = Node::Create("grid", view)->AddComponent<UiGrid>();
    grid->SetCellSize({100, 100});
    grid->SetPerLine(1);
    for (int i = 0; i < 10; ++i) AddBox("item", {0, 0}, 1, grid->GetNode());
    grid->GetNode()->Child(0)->SetActive(false);
    Ref<UiScrollView> scroll = view->AddComponent<UiScrollView>();
    scroll->DragStarted.Add({scroll, [] { heard += "drag "; }});
    RunFrame();
    RunFrame();
    EXPECT_EQ(grid->GetNode()->Child(3)->LocalPosition(), Vector3(0, -200));
    scroll->ResetPosition();
    EXPECT_FLOAT_EQ(scroll->Amount(), 0);
    EXPECT_EQ(grid->GetNode()->Child(1)->ToWorld({0, 50}), root->ToWorld({0, 200}))
        << "the first item begins at the top";
    scroll->SetAmount(1);
    EXPECT_EQ(grid->GetNode()->Child(9)->ToWorld({0, -50}), root->ToWorld({0, -200}));
    scroll->ResetPosition();
    Touch({0, 20}, TouchPhase::Began);
    Touch({0, 150}, TouchPhase::Moved);
    EXPECT_TRUE(scroll->IsDragged());
    Touch({0, 150}, TouchPhase::Held);
    Touch({0, 150}, TouchPhase::Ended);
    EXPECT_EQ(heard, "drag ") << "no click";
    for (int i = 0; i < 200; ++i) RunFrame();
    EXPECT_GT(scroll->Amount(), 0.2f);
    EXPECT_LE(scroll->Amount(), 1.f);
}

TEST_F(Interface, FieldsTakeWhatIsTyped) {
    Ref<UiLabel> label = Add<UiLabel>("field", {0, 0}, {300, 60});
    Ref<Node> node = label->GetNode();
    node->AddComponent<UiTouchBox>();
    Ref<UiInput> input = node->AddComponent<UiInput>();
    input->SetLimit(4);
    input->Changed.Add({input, [input] { heard += input->Value() + " "; }});
    RunFrame();
    inject::Text("no");
    RunFrame();
    EXPECT_EQ(input->Value(), "") << "without the focus";
    Tap({0, 0});
    EXPECT_TRUE(input->HasFocus());
    inject::Text("Füüße");
    RunFrame();
    EXPECT_EQ(input->Value(), "Füüß");
    for (const char* key : {"Left", "Backspace"}) {
        inject::Key(key, true);
        RunFrame();
        inject::Key(key, false);
        RunFrame();
    }
    EXPECT_EQ(input->Value(), "Füß");
    Tap({500, 500});
    EXPECT_FALSE(input->HasFocus());
}

TEST_F(Interface, AListDropsDownAndIsClosedByATapElsewhere) {
    Ref<Node> field = Add("field", {0, 0}, {300, 60})->GetNode();
    field->AddComponent<UiTouchBox>();
    Ref<Node> list = Node::Create("list", field);
    list->SetLocalPosition({0, -100});
    list->AddComponent<UiGrid>()->SetCellSize({300, 80});
    list->GetComponent<UiGrid>()->SetPerLine(1);
    Ref<UiTouchBox> item = AddBox("item", {0, 0}, 3, list);
    item->AddComponent<UiLabel>();
    Ref<UiDropDown> choice = field->AddComponent<UiDropDown>();
    struct Setup {  // as a template would
        static void Set(Ref<UiDropDown> target, const char* name, Ref<Node> node) {
            const FieldInfo* info = target->GetType().fields().Find(name);
            *static_cast<Ref<Node>*>(info->In(target.Get())) = node;
        }
    };
    Setup::Set(choice, "list", list);
    Setup::Set(choice, "item", item->GetNode());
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
