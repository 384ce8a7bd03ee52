// What is drawn, where and in which order, recorded by a painter that only writes down its calls.
#include <gtest/gtest.h>

#include <random>

#include "Pictures.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/drawing/ClipArea.h"
#include "engine/drawing/Painter.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/SortingGroup.h"
#include "engine/drawing/Stage.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/templates/TreeBuilder.h"

namespace {
struct Scribe : Painter {
    void Picture(const Texture&, Rect, Rect, const Matrix&, const Tint&) override {}
    void Corners(const Texture&, const Corner (&)[4], const Tint&) override {}
    void Text(const TextLayout&, const Matrix&, const Tint&) override {}
    void Clip(const std::optional<Rect>& world) override { clip = world; }
    const Texture& White() override { throw Error("not needed"); }
    std::optional<Rect> clip;
    std::string drawn;
};

/// Writes its node's name, in brackets if it is clipped.
struct Named : Renderer {
    void Draw(Painter& painter) override {
        auto& scribe = static_cast<Scribe&>(painter);
        std::string name = GetNode()->Name();
        if (name == "bad") throw Error("can't draw");
        scribe.drawn += scribe.clip ? "(" + name + ")" : name;
    }
    Bounds LocalBounds() const override { return FlatBox({-m_size / 2, -m_size / 2, m_size, m_size}); }
    bool TellsOfItsBox() const override { return true; }
    void SetSize(float size) {
        BoxChanged();
        m_size = size;
    }

    float m_size = 1;
};

struct Panel : Component, IClipArea {
    std::optional<Rect> ClipArea() const override { return area; }
    std::optional<Rect> area;
};

Ref<Named> Add(const char* name, Vector3 position = {}, Ref<Node> parent = {}) {
    Ref<Node> node = Node::Create(name, parent);
    node->SetLocalPosition(position);
    return node->AddComponent<Named>();
}

std::string Drawn(Ref<Camera> camera) {
    Scribe scribe;
    Stage::Get().Draw(scribe, *camera);
    return scribe.drawn;
}
}  // namespace

TEST(Stage, OrdersByQueueLayerOrderDepthAndAge) {
    Ref<Camera> camera = AddCamera(5);
    Add("a", {0, 0, -1});
    Add("b", {0, 0, 1});
    Add("c", {0, 0, 1});
    Add("d", {0, 0, -100})->SetOrder(-1);
    Add("e", {0, 0, 9})->SetOrder(1);
    Add("f", {0, 0, 9})->SetSortingLayer("Screen UI");
    Add("g", {0, 0, -9})->SetSortingLayer("Ground");
    Add("h", {0, 0, 9})->SetQueue(3001);
    Add("i")->SetQueue(2999);
    EXPECT_EQ(Drawn(camera), "igdbcaefh");
}

TEST(Stage, AGroupIsDrawnTogetherEvenAfterItsNodesMoved) {
    Ref<Camera> camera = AddCamera(5);
    Ref<Node> hut = Node::Create("hut");
    Add("a", {0, 0, 5}, hut);
    Ref<Node> roof = Node::Create("roof", hut);
    Add("b", {0, 0, -5}, roof)->SetOrder(-3);
    Ref<Named> flag = Add("c", {0, 0, -9}, roof);
    Add("x", {0, 0, 1});
    Add("y", {0, 0, -1});
    EXPECT_EQ(Drawn(camera), "baxyc");
    Ref<SortingGroup> group = hut->AddComponent<SortingGroup>();
    EXPECT_EQ(Drawn(camera), "xbacy");
    roof->AddComponent<SortingGroup>()->SetOrder(-1);
    flag->SetOrder(-9);
    EXPECT_EQ(Drawn(camera), "xcbay");
    flag->GetNode()->SetParent(nullptr);
    EXPECT_EQ(Drawn(camera), "cxbay");
    group->SetOrder(1);
    EXPECT_EQ(Drawn(camera), "cxyba");
}

TEST(Stage, CamerasShowOnlyTheirLayersAndWhatIsInView) {
    Ref<Camera> game = AddCamera(5), interface = AddCamera(1);
    game->SetMask(1);
    interface->SetMask(1 << 5);
    interface->SetDepth(-1);
    EXPECT_EQ(Camera::All().front(), interface);
    Add("a");
    Add("b", {0, 5.4f});
    Add("far", {0, 5.6f});
    Ref<Named> icon = Add("icon");
    icon->GetNode()->SetLayer(5);
    EXPECT_EQ(Drawn(game), "ab");
    EXPECT_EQ(Drawn(interface), "icon");
    icon->SetEnabled(false);
    EXPECT_EQ(Drawn(interface), "");
    EXPECT_EQ(icon->WorldBounds().Size().x, 1);
}

TEST(Stage, StillRenderersAreFoundAgainWhateverChanges) {
    Ref<Camera> camera = AddCamera(5);
    camera->SetMask(1);
    Ref<Node> island = Node::Create("island");
    Ref<Named> a = Add("a");
    Add("b", {100, 0}, island);
    Ref<Named> c = Add("c", {0, 100});
    auto expect = [&](const char* names) {
        for (int i = 0; i < 4; ++i) ASSERT_EQ(Drawn(camera), names) << i;
    };
    expect("a");
    island->SetLocalPosition({-100, 0});
    expect("ab");
    c->SetSize(200);
    expect("abc");
    a->GetNode()->SetLayer(5);
    expect("bc");
    camera->GetNode()->SetLocalPosition({0, 150});
    expect("c");
    c->SetEnabled(false);
    DestroyNow(island);
    a->GetNode()->SetLayer(0);
    camera->GetNode()->SetLocalPosition({});
    expect("a");
}

TEST(Stage, AnUnannouncedChangeOfBoundsIsFoundAndReported) {
    LogCapture log;
    Ref<Camera> camera = AddCamera(5);
    Ref<Named> silent = Add("s", {100, 0});
    for (int i = 0; i < 4; ++i) Drawn(camera);
    EXPECT_EQ(log.Text(), "");
    silent->m_size = 200;
    for (int i = 0; i < 2; ++i) Drawn(camera);
    EXPECT_EQ(Drawn(camera), "s");
    EXPECT_TRUE(log.Has("s has another box and didn't tell"));
}

TEST(Stage, TheOrderIsRightHoweverManyChangeTheirs) {
    std::mt19937 random(1);
    Ref<Camera> camera = AddCamera(5);
    std::vector<Ref<Named>> all;  // oldest first
    for (char name = '0'; name < '0' + 60; ++name) all.push_back(Add(std::string(1, name).c_str()));
    for (int frame = 0; frame < 200; ++frame) {
        for (unsigned changes = random() % (frame % 10 ? 4 : 60); changes > 0; --changes) {
            Ref<Named> each = all[random() % all.size()];
            random() % 4 ? each->SetOrder(int(random() % 20)) : each->SetEnabled(!each->IsEnabled());
        }
        std::vector<Ref<Named>> expected = all;
        std::erase_if(expected, [](const Ref<Named>& each) { return !each->IsEnabled(); });
        std::ranges::stable_sort(expected, {}, [](const Ref<Named>& each) { return each->Order(); });
        std::string names;
        for (const Ref<Named>& each : expected) names += each->GetNode()->Name();
        ASSERT_EQ(Drawn(camera), names) << frame;
    }
}

TEST(Stage, OnlyMaskedRenderersAreClippedAndByTheNearestClippingPanel) {
    Ref<Camera> camera = AddCamera(5);
    Ref<Panel> outer = Node::Create("outer")->AddComponent<Panel>();
    Ref<Panel> inner = Node::Create("inner", outer->GetNode())->AddComponent<Panel>();
    Add("a", {}, inner->GetNode())->SetMask(MaskInteraction::Inside);
    Add("b", {}, inner->GetNode());
    EXPECT_EQ(Drawn(camera), "ab");
    outer->area = Rect{0, 0, 1, 1};
    EXPECT_EQ(Drawn(camera), "(a)b");
}

TEST(Stage, AFailingRendererDoesNotStopOthers) {
    LogCapture log;
    Ref<Camera> camera = AddCamera(5);
    Add("a");
    Add("bad");
    Add("b");
    EXPECT_EQ(Drawn(camera), "ab");
    EXPECT_TRUE(log.Has("can't draw"));
}

TEST(Camera, ConvertsBothWaysImmediatelyAfterAChange) {
    Screen::Resize(1000, 500);
    EXPECT_FALSE(Camera::Main());
    Ref<Camera> camera = AddCamera(5);
    camera->SetMain(true);
    EXPECT_EQ(Camera::Main(), camera);
    EXPECT_EQ(camera->ScreenToWorld({1000, 500, 10}), Vector3(10, 5, 0));
    camera->GetNode()->SetPosition({3, 1, -10});
    camera->SetSize(2.5f);
    EXPECT_EQ(camera->ScreenToWorld({0, 0, 10}), Vector3(-2, -1.5f, 0));
    EXPECT_EQ(camera->WorldToScreen({3, 1, 0}), Vector3(500, 250, 10));
    Screen::Resize(0, -5);
    EXPECT_EQ(Screen::Width() * Screen::Height(), 1);
}

TEST(Sprite, CanBeBoundLateAndReboundInPlace) {
    LogCapture log;
    Ptr<Sprite> rose = FindSprite("flowers/rose"), lost = FindSprite("flowers/lost");
    Ref<SpriteRenderer> renderer = Show(rose, {2, 3});
    EXPECT_FALSE(rose->IsBound());
    EXPECT_EQ(renderer->WorldBounds().Size().x, 0);
    EXPECT_EQ(AtlasBinder::Named(), std::vector<std::string>{"flowers"});

    AtlasBinder::Entry entry{"rose", {0, 0, 4, 2}, {100, 50}, {0.5f, 0}},
        wrong{"wrong", {5, 0, 4, 4}, {1, 1}};
    AtlasBinder::Bind("flowers", Make<Texture>(Image(8, 8)), 100, {entry, wrong});
    EXPECT_EQ(renderer->WorldBounds().min, Vector3(1.5f, 3, -0.1f));
    EXPECT_EQ(renderer->WorldBounds().max, Vector3(2.5f, 3.5f, 0.1f));
    EXPECT_TRUE(log.Has("flowers/wrong lies outside"));
    EXPECT_TRUE(log.Has("there is no sprite flowers/lost"));
    EXPECT_FALSE(lost->IsBound());

    entry.pixels = {0, 0, 8, 4};  // the same at twice the quality
    AtlasBinder::Bind("flowers", Make<Texture>(Image(16, 16)), 100, {entry});
    EXPECT_EQ(rose->Size(), Vector2(1, 0.5f));
    EXPECT_EQ(rose->GetTexture()->Width(), 16);
    AtlasBinder::Unbind("flowers");
    EXPECT_FALSE(rose->IsBound());
    EXPECT_EQ(FindSprite("flowers/rose"), rose);
}

TEST(Material, IsSharedUntilARendererChangesIt) {
    Places::SetPackage(Places::Data());
    Files::MakeFolder(Places::Data());
    Files::Write(Files::Join(Places::Data(), "Dead.material"),
                 R"({"_Hue": 0, "_Saturation": 0.25, "_Value": 0.7})");
    Ref<SpriteRenderer> a = Show({}, {}), b = Show({}, {});
    EXPECT_EQ(a->SharedMaterial(), b->SharedMaterial());
    EXPECT_FALSE(a->SharedMaterial()->HasProperty("_Hue"));
    a->SetSharedMaterial(Material::Find("Dead"));
    b->SetSharedMaterial(Material::Find("Dead"));
    Material::Find("Dead")->SetFloat("_Hue", 30);
    EXPECT_EQ(b->SharedMaterial()->GetFloat("_Hue"), 30);
    b->OwnMaterial()->SetFloat("_Value", 10);
    b->SetQueue(3010);
    EXPECT_FLOAT_EQ(a->SharedMaterial()->GetFloat("_Value"), 0.7f);
    EXPECT_EQ(a->Queue(), 3000);
    EXPECT_EQ(b->SharedMaterial()->GetFloat("_Value"), 10);
    EXPECT_FALSE(Material::Find("Missing"));
}

TEST(Drawing, ComponentsAreConfiguredByTemplates) {
    TreeBuilder builder("test", [](std::string_view) { return Json(); });
    Ref<Node> node = builder.Build(Json::Parse(R"({
        "Camera": {"size": 3, "mask": [0, 5], "depth": 2, "main": true},
        "SpriteRenderer": {"sprite": "a/b", "color": "#ff000080", "sortingLayer": "Screen UI", "order": 4,
                           "mask": "Inside", "material": null},
        "SortingGroup": {"sortingLayer": "Ground", "order": 7},
        "TextMesh": {"text": "Hi", "style": {"size": 0.5, "effect": "Outline8", "gradient": "#ffc234"}},
        "ParticleSystem": {"sprite": "a/c", "loop": true, "life": [1, 2], "bursts": [{"time": 0.5, "count": 3}],
                           "shape": "Cone", "colors": ["#ffffff", "#ffffff00"], "order": 2}})"),
                                   nullptr);
    EXPECT_EQ(builder.Problems(), std::vector<std::string>());
    EXPECT_EQ(node->GetComponent<Camera>()->Mask(), 0x21u);
    EXPECT_EQ(node->GetComponent<SpriteRenderer>()->SortingLayer(), SortingLayerId("Screen UI"));
    EXPECT_EQ(node->GetComponent<SortingGroup>()->Order(), 7);
    EXPECT_EQ(AtlasBinder::Named(), std::vector<std::string>{"a"});
}
