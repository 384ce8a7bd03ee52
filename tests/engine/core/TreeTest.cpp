#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Shared.h"

namespace {
std::string calls;  // the hooks called on a test's components, in order

/// Records its hooks as "name:Hook ".
struct Scribe : Component {
    void Say(const char* hook) { calls += (GetNode() ? GetNode()->Name() : "?") + ":" + hook + " "; }
    void Awake() override { Say("Awake"); }
    void OnEnable() override { Say("OnEnable"); }
    void Start() override { Say("Start"); }
    void Update() override {
        Say("Update");
        if (onUpdate) onUpdate(*this);
    }
    void LateUpdate() override { Say("LateUpdate"); }
    void OnDisable() override { Say("OnDisable"); }
    void OnDestroy() override { Say("OnDestroy"); }
    void (*onUpdate)(Scribe&) = nullptr;
};
struct IRole {
    virtual ~IRole() = default;
    virtual int Role() const = 0;
};
struct Worker : Component, IRole {
    int Role() const override { return 7; }
};
struct First : Scribe {
    static constexpr int k_updateOrder = -1;
};

std::string Taken() {
    return std::exchange(calls, {});
}

struct Tree : testing::Test {
    void SetUp() override { calls.clear(); }
    void TearDown() override { calls.clear(); }
};
}  // namespace

TEST_F(Tree, HooksRunInOrder) {
    Ref<Node> a = Node::Create("a");
    Ref<Scribe> scribe = a->AddComponent<Scribe>();
    EXPECT_EQ(Taken(), "a:Awake a:OnEnable ");
    RunFrame();
    EXPECT_EQ(Taken(), "a:Start a:Update a:LateUpdate ");
    a->SetActive(false);
    RunFrame();
    a->SetActive(true);
    EXPECT_EQ(Taken(), "a:OnDisable a:OnEnable ");
    scribe->onUpdate = [](Scribe& self) { self.SetEnabled(false); };
    RunFrame();
    RunFrame();
    EXPECT_EQ(Taken(), "a:Update a:OnDisable ");
    Shared<Scribe> held(scribe.Get());  // as by a task
    Destroy(a);
    EXPECT_TRUE(a);
    RunFrame();
    EXPECT_TRUE(held->IsLeaving());
    EXPECT_EQ(Taken(), "a:OnDestroy ");
    EXPECT_FALSE(a);
    EXPECT_FALSE(scribe);
    EXPECT_THROW(scribe->Say(""), NoneError);
}

TEST_F(Tree, ActivationFollowsTheTree) {
    Ref<Node> top = Node::CreateInactive("top");
    Ref<Node> kid = Node::Create("kid", top);
    kid->AddComponent<Scribe>()->SetEnabled(false);
    top->AddComponent<Scribe>();
    EXPECT_EQ(Taken(), "");
    EXPECT_TRUE(kid->IsActiveSelf());
    EXPECT_FALSE(kid->IsActiveInTree());
    top->SetActive(true);
    EXPECT_EQ(Taken(), "top:Awake top:OnEnable kid:Awake ");
    DestroyNow(top);
    EXPECT_EQ(Taken(), "top:OnDisable top:OnDestroy kid:OnDestroy ");
    EXPECT_FALSE(kid);
}

TEST_F(Tree, NodesLearnWhenTheyAreOutOfSight) {
    struct Watcher : Component {
        void OnSight(bool isInSight) override { calls += GetNode()->Name() + (isInSight ? "+ " : "- "); }
    };
    Ref<Node> list = Node::Create("list"), cell = Node::Create("cell", list),
              part = Node::Create("part", cell);
    for (Ref<Node> node : {list, cell, part}) node->AddComponent<Watcher>();
    cell->SetInSight(false);
    EXPECT_EQ(Taken(), "cell- part- ");
    list->SetInSight(false);
    EXPECT_EQ(Taken(), "list- ");
    cell->SetInSight(true);
    EXPECT_EQ(Taken(), "") << "its list is still hidden";
    EXPECT_FALSE(part->IsInSight());
    part->SetParent(nullptr);
    EXPECT_EQ(Taken(), "part+ ");
    cell->SetInSight(false);
    cell->SetParent(part);
    EXPECT_EQ(Taken(), "cell+ ") << "whatever hid it may no longer know it";
}

TEST_F(Tree, UpdatesRunByOrderThenAgeAndIncludeJustEnabledOnes) {
    Ref<Node> a = Node::Create("a"), b = Node::Create("b"), c = Node::Create("c");
    auto first = a->AddComponent<Scribe>();
    auto later = b->AddComponent<Scribe>();
    c->AddComponent<First>();
    RunFrame();
    later->SetEnabled(false);
    first->onUpdate = [](Scribe&) { FindNode("b")->GetComponent<Scribe>()->SetEnabled(true); };
    Taken();
    RunFrame();
    EXPECT_EQ(Taken(), "c:Update a:Update b:OnEnable b:Update c:LateUpdate a:LateUpdate b:LateUpdate ");
}

TEST_F(Tree, EachHookCanLetItsComponentRestUntilItIsSwitchedOff) {
    struct Sleeper : Scribe {
        void Awake() override { RestIn("Awake"); }
        void OnEnable() override { RestIn("OnEnable"); }
        void Start() override { RestIn("Start"); }
        void RestIn(std::string_view hook) {
            if (hook == restsIn) SetUpdating(false);
        }
        std::string restsIn;
    };
    for (std::string hook : {"Awake", "OnEnable", "Start"}) {
        Ref<Node> node = Node::CreateInactive("a");
        node->AddComponent<Sleeper>()->restsIn = hook;
        node->SetActive(true);
        RunFrame();
        EXPECT_EQ(Taken(), "a:LateUpdate ") << hook;
        node->SetActive(false);
        node->SetActive(true);
        RunFrame();
        EXPECT_EQ(Taken(),
                  hook == "OnEnable" ? "a:OnDisable a:LateUpdate " : "a:OnDisable a:Update a:LateUpdate ")
            << hook;
        node->SetActive(false);
        Taken();
    }
}

TEST_F(Tree, AHookCanSwitchItsComponentOff) {
    struct Shy : Scribe {
        void OnEnable() override {
            if (wasStarted) SetEnabled(false);
        }
        void Start() override {
            wasStarted = true;
            SetEnabled(false);
        }
        bool wasStarted = false;
    };
    auto shy = Node::Create("a")->AddComponent<Shy>();
    RunFrame();
    EXPECT_EQ(Taken(), "a:Awake a:OnDisable ");
    shy->SetEnabled(true);
    RunFrame();
    EXPECT_EQ(Taken(), "a:OnDisable ");
}

TEST_F(Tree, AFailingHookIsReportedAndTheFrameGoesOn) {
    LogCapture log;
    Node::Create("bad", Node::Create("top"))->AddComponent<Scribe>()->onUpdate = [](Scribe&) {
        Ref<Node> none;
        none->SetName("x");
    };
    Node::Create("good")->AddComponent<Scribe>();
    RunFrame();
    EXPECT_NE(Taken().find("good:Update"), std::string::npos);
    EXPECT_TRUE(log.Has("top/bad, "));
    EXPECT_TRUE(log.Has("none reference to Node"));
}

TEST_F(Tree, AHookMayDestroyItsOwnNode) {
    struct Leaver : Component {
        ~Leaver() override { calls += "freed "; }
        void Update() override {
            DestroyNow(GetNode());
            calls += "on ";
        }
    };
    Ref<Leaver> leaver = Node::Create("x")->AddComponent<Leaver>();
    RunFrame();
    EXPECT_EQ(Taken(), "on freed ");
    EXPECT_FALSE(leaver);
}

TEST_F(Tree, ADestroyedChildLeavesItsParentAtOnce) {
    Ref<Node> top = Node::Create("top");
    Ref<Node> a = Node::Create("a", top), b = Node::Create("b", top), c = Node::Create("c", top);
    a->AddComponent<Scribe>();
    Destroy(a);
    EXPECT_EQ(top->ChildCount(), 2);
    EXPECT_EQ(top->Child(0), b);
    EXPECT_FALSE(top->Find("a"));
    c->SetChildIndex(0);
    EXPECT_EQ(top->Child(0), c);
    RunFrame();
    EXPECT_EQ(Taken(), "a:Awake a:OnEnable a:Start a:Update a:LateUpdate a:OnDisable a:OnDestroy ");
    EXPECT_EQ(top->ChildCount(), 2);
}

TEST_F(Tree, QueriesFindClassesAndInterfaces) {
    Ref<Node> top = Node::Create("top");
    Ref<Node> off = Node::CreateInactive("off", top);
    Ref<Worker> worker = off->AddComponent<Worker>();
    EXPECT_FALSE(top->GetComponentInChildren<IRole>());
    EXPECT_EQ(top->GetComponentInChildren<IRole>(true)->Role(), 7);
    EXPECT_FALSE(top->GetComponentInChildren<Scribe>(true));
    off->SetActive(true);
    EXPECT_EQ(FindComponent<IRole>()->Role(), 7);
    EXPECT_EQ(worker->GetComponentInParent<Worker>(), worker);
    Destroy(Ref<Component>(worker));
    EXPECT_FALSE(off->GetComponent<Worker>());
    EXPECT_TRUE(worker);
}

TEST_F(Tree, TransformsComposeAndSurviveANewParent) {
    Ref<Node> top = Node::Create("top");
    Ref<Node> kid = Node::Create("kid", top);
    top->SetLocalPosition({10, 0});
    top->SetLocalAngles({0, 0, 90});
    top->SetLocalScale({2, 2, 2});
    kid->SetLocalPosition({1, 0});
    EXPECT_EQ(kid->Position(), Vector3(10, 2));
    kid->SetParent(nullptr);
    EXPECT_EQ(kid->LocalPosition(), Vector3(10, 2));
    EXPECT_NEAR(kid->LocalAngles().z, 90, 1e-3);
    EXPECT_EQ(kid->LocalScale(), Vector3(2, 2, 2));
    kid->SetParent(top);
    EXPECT_EQ(kid->LocalPosition(), Vector3(1, 0));
    EXPECT_THROW(top->SetParent(kid), InvalidOperation);
    kid->SetLocalAngles({0, 180, 0});
    EXPECT_EQ(kid->ToWorld({1, 0}), Vector3(10, 0));  // mirrored
}
