#include <gtest/gtest.h>

#include "engine/core/Bindings.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/templates/SceneLoader.h"
#include "engine/templates/Template.h"
#include "engine/templates/TreeBuilder.h"

namespace {
std::string seen;

struct Target : Component {
    void Awake() override { seen += "awake:" + GetNode()->Name() + ":" + std::to_string(size) + " "; }
    void OnDestroy() override { seen += "gone:" + GetNode()->Name() + " "; }
    void Plain() { seen += "plain "; }
    void Switched(bool on) { seen += on ? "on " : "off "; }
    int size = 1;
    static void Describe(Fields<Target>& fields) {
        fields.Add<&Target::size>().Handler<&Target::Plain>().Handler<&Target::Switched>();
    }
};
struct Link {
    std::string name;
    Ref<Target> target;
    static void Describe(Fields<Link>& fields) { fields.Add<&Link::name>().Add<&Link::target>(); }
};
struct Holder : Component {
    Ref<Target> target;
    Ref<Node> node;
    std::vector<Link> links;
    Link best;
    std::optional<Link> maybe;
    Bindings onClick;
    Ptr<Template> other;
    static void Describe(Fields<Holder>& fields) {
        fields.Require<&Holder::target>()
            .Add<&Holder::node>()
            .Add<&Holder::links>()
            .Add<&Holder::best>()
            .Add<&Holder::maybe>()
            .Add<&Holder::onClick>()
            .Add<&Holder::other>();
    }
};

struct Templates : testing::Test {
    void SetUp() override {
        seen.clear();
        RegisterComponent<Target>();
        RegisterComponent<Holder>();
        package = Places::Package();
        Places::SetPackage(Places::Data());
    }
    void TearDown() override { Places::SetPackage(package); }
    static void Put(const std::string& file, std::string_view text) {
        Files::Write(Files::Join(Places::Package(), file), text);
    }
    std::string package;
};
constexpr const char* k_box = R"({"position": [1, 2], "layer": 4,
    "Holder": {"target": "Kid/Deep", "node": "Kid", "best": {"name": "a"}, "maybe": {"target": "Kid/Deep"},
               "links": [{"name": "a"}, {"name": "b", "target": "Kid/Deep"}],
               "onClick": ["Kid/Deep:Plain", {"call": "Kid/Deep:Switched", "with": true}], "other": "Box"},
    "children": [{"name": "Kid", "children": [{"name": "Deep", "Target": {"size": 3}}]}]})";
}  // namespace

TEST_F(Templates, InstancesReferToTheirOwnNodes) {
    Put("Box.node", k_box);
    Ptr<Template> box = FindTemplate("Box");
    Ref<Node> one = box->Create(), two = AddChild(one, box);
    EXPECT_EQ(seen, "awake:Deep:3 awake:Deep:3 ");
    EXPECT_EQ(one->Name(), "Box(Clone)");
    EXPECT_EQ(one->LocalPosition(), Vector3(1, 2));
    EXPECT_EQ(two->LocalPosition(), Vector3());
    EXPECT_EQ(two->Find("Kid")->Layer(), 4);
    Ref<Holder> holder = two->GetComponent<Holder>();
    EXPECT_EQ(holder->target->GetNode(), two->Find("Kid/Deep"));
    EXPECT_EQ(holder->node, two->Find("Kid"));
    EXPECT_EQ(holder->links[1].target, holder->target);
    EXPECT_EQ(holder->maybe->target, holder->target);
    EXPECT_FALSE(holder->links[0].target);
    EXPECT_EQ(holder->other, box);
    DestroyNow(one->Find("Kid"));
    seen.clear();
    holder->onClick.Invoke(false);
    EXPECT_EQ(seen, "plain on ");
    Ref<Node> copy = Clone(two);
    EXPECT_EQ(copy->GetComponent<Holder>()->target->GetNode(), copy->Find("Kid/Deep"));
    EXPECT_EQ(box->Prototype()->GetComponentInChildren<Target>(true)->size, 3);
}

TEST_F(Templates, OneCanExtendAnother) {
    Put("Box.node", k_box);
    Put("Big.node",
        R"({"extends": "Box", "scale": 2, "Holder": {"node": "Kid/Deep", "best": {"target": "Kid/Deep"}},
                        "at": {"Kid/Deep": {"Target": {"size": 9}}},
                        "children": [{"name": "Kid", "position": [5, 5]}, {"extends": "Box", "name": "Inner"}]})");
    Ref<Node> big = FindTemplate("Big")->Create();
    EXPECT_EQ(big->GetComponent<Holder>()->target->size, 9);
    EXPECT_EQ(big->GetComponent<Holder>()->node->Name(), "Deep");
    EXPECT_EQ(big->GetComponent<Holder>()->best.name, "a");
    EXPECT_TRUE(big->GetComponent<Holder>()->best.target);
    EXPECT_EQ(big->Find("Kid")->LocalPosition(), Vector3(5, 5));
    EXPECT_EQ(big->Find("Inner")->GetComponent<Holder>()->target->GetNode(), big->Find("Inner/Kid/Deep"));
    EXPECT_EQ(big->Find("Inner/Kid/Deep")->GetComponent<Target>()->size, 3);
    Put("Other.node", R"({"extends": "Box", "Holder": null, "children": [{"name": "Kid", "remove": true},
                          {"name": "Twin", "Target": {}}, {"name": "Twin", "Target": {}}]})");
    EXPECT_EQ(FindTemplate("Other")->Create()->ChildCount(), 2);
}

TEST_F(Templates, EachMistakeIsReportedInOneClearLine) {
    struct Case {
        const char* text;
        const char* line;
    } cases[] = {
        {"{", "Bad.node, line 1"},
        {R"({"Holder": {"target": "Nowhere"}})",
         "template Bad, Bad.Holder.target: there is no node at Nowhere"},
        {R"({"Holder": {"onClick": ".:Jump"}})",
         "template Bad, Bad.Holder.onClick: nothing at . has a handler Jump"},
        {R"({"Holder": {"size": 1}})", "template Bad, Bad.Holder: size: no such field"},
        {R"({"Hodler": {}})", "template Bad, Bad.Hodler: no such component"},
        {R"({"scael": 2})", "template Bad, Bad: no such property: scael"},
        {R"({"extends": "Bad"})", "template Bad: extends itself through Bad"},
        {R"({"extends": "Nothing"})", "template Bad: there is no template Nothing"},
    };
    for (const Case& each : cases) {
        LogCapture log;
        Put("Bad.node", each.text);
        FindTemplate("Bad")->Create();
        EXPECT_TRUE(log.Has(each.line)) << each.text << "\n" << log.Text();
        EXPECT_LE(std::ranges::count(log.Text(), '\n'), 2) << log.Text();
        ClearTemplates();
    }
    EXPECT_FALSE(FindTemplate("Missing"));
    EXPECT_FALSE(FindTemplate("../secret"));
    Ref<Node> node = Node::Create("x");
    node->AddComponent<Holder>();
    EXPECT_EQ(TreeBuilder::MissingReferences(*node)[0], "x.Holder.target: the reference is not set");
}

TEST_F(Templates, UnusedOnesAreReleasedAndReadAgain) {
    Put("Used.node", R"({"name": "old"})");
    Put("Idle.node", R"({"name": "old"})");
    Ref<Node> used = FindTemplate("Used")->Prototype(), idle = FindTemplate("Idle")->Prototype();
    for (int scene = 0; scene < 3; ++scene) {
        ClearIdleTemplates(2);
        EXPECT_EQ(bool(idle), scene < 2);
        EXPECT_EQ(FindTemplate("Used")->Prototype(), used);
    }
    EXPECT_TRUE(FindTemplate("Idle")->Create());
}

TEST_F(Templates, ScenesChangeInOrder) {
    Put("One.scene", R"([{"name": "stays", "keep": true, "Target": {}}, {"name": "a", "Target": {}}])");
    Put("Two.scene", R"([{"name": "b", "Target": {}}, {"name": "c", "Holder": {"target": "/b"}}])");
    EXPECT_FALSE(Scenes::Load("Three"));
    EXPECT_TRUE(Scenes::Load("One"));
    EXPECT_EQ(seen, "");
    RunFrame();
    EXPECT_EQ(seen, "awake:stays:1 awake:a:1 ");
    seen.clear();
    Ref<Node> stays = FindNode("stays");
    Scenes::Loaded().Add(
        {stays, [](std::string name, int index) { seen += name + std::to_string(index) + " "; }});
    Shared<SceneLoad> load = Scenes::LoadAsync("Two");
    load->AllowActivation(false);
    EXPECT_FALSE(Scenes::LoadAsync("One"));
    RunFrame();
    RunFrame();
    EXPECT_EQ(load->Progress(), 0.9f);
    load->AllowActivation(true);
    RunFrame();
    EXPECT_EQ(seen, "gone:a awake:b:1 Two1 ");
    EXPECT_TRUE(load->Done().IsDone());
    EXPECT_TRUE(stays);
    EXPECT_EQ(FindComponent<Holder>()->target->GetNode()->Name(), "b");
    EXPECT_EQ(Scenes::Active(), "Two");

    load = Scenes::LoadAsync("Two");
    EXPECT_TRUE(Scenes::Load("One"));
    for (int i = 0; i < 3; ++i) RunFrame();
    EXPECT_EQ(Scenes::Active(), "One") << "a synchronous load has priority";
    EXPECT_FALSE(load->IsDone());
}
