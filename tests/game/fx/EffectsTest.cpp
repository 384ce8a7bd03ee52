#include "board/camera/CameraManager.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/TextMesh.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/UiSprite.h"
#include "fx/Flasher.h"
#include "fx/FloatingText.h"
#include "fx/motion/Component_BurstToTarget.h"
#include "fx/particles/Component_EffectController.h"
#include "fx/particles/CriticalMassRemoval.h"
#include "fx/particles/ParticleManager.h"
#include "fx/particles/RemoveParticlesOnLoadFromSave.h"
#include "objects/PrefabDB.h"
#include "tests/game/objects/merge/Merging.h"
#include "tests/game/ui/UiTesting.h"

struct Effects : Merging {
    static int Texts() { return FindComponents<FloatingText>().Count(); }
};

TEST_F(Effects, TextsRiseFlyAndEnd) {
    Merging::Put("FloatingTextPro_DragonPower_Up.node", R"({"name": "Power", "TextMesh": {}})");
    FloatingText::CreateDragonPowerUpAtLocation({1, 2, 0}, 4200);
    ASSERT_EQ(Texts(), 1);
    Ref<FloatingText> text = FindComponent<FloatingText>();
    EXPECT_EQ(text->GetComponent<TextMesh>()->Text(), "+4200");
    int ended = 0;
    text->FlyToPosition({5, 5}, 0.5f)->AddCompleteCallback({text, [&] {
                                                                ++ended;
                                                                throw InvalidOperation("a fault");
                                                            }});
    Wait(1);
    EXPECT_NEAR(text->GetNode()->LocalScale().x, 4, 0.01f);
    Wait(1.45f);
    EXPECT_NEAR(text->GetNode()->Position().x, 5, 0.2f);
    EXPECT_EQ(ended, 0);
    Wait(0.2f);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(Texts(), 0);
    FloatingText::CreateDragonPowerUpAtLocation({}, 1);
    Wait(1);
    EXPECT_NEAR(FindComponent<FloatingText>()->GetNode()->LocalScale().x, 1, 0.01f);
}

TEST_F(Effects, FaultyTemplatesAreReportedAndStillWork) {
    Play({"####"});
    Merging::Put("FloatingTextPro_InfoNormal_Blue.node",
                 R"({"name": "Info", "Localization_TextObjectToggler": {"texts": ["Text"]},
        "children": [{"name": "Text", "active": false, "TextMesh": {}}]})");
    LogCapture log;
    Ref<Node> stray = Node::Create("stray");
    stray->AddComponent<FloatingText>();
    stray->AddComponent<RemoveParticlesOnLoadFromSave>();
    Wait(0.1f);
    EXPECT_FALSE(stray->GetComponent<FloatingText>() || stray->GetComponent<RemoveParticlesOnLoadFromSave>());
    EXPECT_TRUE(log.Has("Somehow floating text was made without being initialized."));
    EXPECT_TRUE(log.Has("did not have ParticlesToRemove reference set in editor."));
    ParticleManager::RemoveLoopedParticlesFrom("Sparks", stray, "7", true);
    EXPECT_TRUE(log.Has("Trying to remove particle system Sparks from stray, but none was found."));
    Ref<FloatingText> hidden = FloatingText::CreateInfoText(
        "7", InfoTextColorID::Blue, DrawnObject::Create("Spark", CreateReason::Particle));
    EXPECT_TRUE(
        log.Has("Found null text mesh object in TextObjectToggler in FloatingText::GetPositionForText()"));
    EXPECT_EQ(hidden->GetNode()->Position(), Vector3(1, 1, 1));
}

TEST_F(Effects, ObjectsLoadedFromASaveDontRepeatTheirFirstEffect) {
    Merging::Put("Chest.node", R"({"name": "Chest", "DrawnObject": {}, "children": [{"name": "Dust"}],
        "RemoveParticlesOnLoadFromSave": {"ParticlesToRemove": "Dust", "Owner": "."}})");
    for (bool isSaved : {false, true}) {
        Ref<Node> chest = Globals::CreateFromPrefab("Chest");
        auto object = chest->GetComponent<DrawnObject>();
        object->SetEnabled(false);  // it isn't on a board
        object->LoadedFromSave = isSaved;
        Wait(0.1f);
        EXPECT_EQ(chest->ChildCount(), isSaved ? 0 : 1);
    }
}

TEST_F(Effects, TextsKeepClearOfEachOther) {
    Merging::Put("FloatingTextPro_DragonPower_Up.node", R"({"name": "Power", "TextMesh": {}})");
    for (int i = 0; i < 3; ++i) FloatingText::CreateDragonPowerUpAtLocation({1, 2, 0}, 1);
    FloatingText::CreateDragonPowerUpAtLocation({5, 2, 0}, 1);
    auto texts = FindComponents<FloatingText>();
    ASSERT_EQ(texts.Count(), 4);
    Wait(0.2f);
    EXPECT_GT(texts[0]->GetNode()->LocalScale().x, 0);
    EXPECT_EQ(texts[1]->GetNode()->LocalScale().x, 0) << "it waits until the first text was readable";
    EXPECT_GT(texts[3]->GetNode()->LocalScale().x, 0) << "there is no other text near it";
    Wait(1.2f);
    for (int i = 0; i < 2; ++i)
        EXPECT_GE(Globals::GetTotalBounds(texts[i + 1]->GetNode(), true).min.y,
                  Globals::GetTotalBounds(texts[i]->GetNode(), true).max.y - 0.01f);
}

TEST_F(Effects, TextsKeepClearOfABarThatAppearsWithThem) {
    Merging::Put("FloatingTextPro_DragonPower_Up.node", R"({"name": "Power", "TextMesh": {}})");
    Play({"####", "####"});
    Ref<Node> signs = AddSigns(board);
    FloatingText::CreateDragonPowerUpAtLocation({1, 2, 0}, 1);
    Ref<UiSprite> bar = Node::Create("bar", signs)->AddComponent<UiSprite>();
    bar->SetSize({2, 0.4f});
    bar->GetNode()->SetPosition({1, 3.2f});
    Wait(1.5f);
    EXPECT_GT(Globals::GetTotalBounds(FindComponent<FloatingText>()->GetNode(), true).min.y, 3.4f);
}

TEST_F(Effects, ATextTooLongForTheViewIsCentredInIt) {
    Merging::Put("FloatingTextPro_DragonPower_Up.node", R"({"name": "Power", "TextMesh": {}})");
    Ref<Node> eye = Node::Create("camera");
    eye->AddComponent<Camera>();
    eye->AddComponent<CameraManager>()->SetZoom(1);
    FloatingText::CreateDragonPowerUpAtLocation({1, 0, 0}, 1'000'000'000);
    Wait(0.1f);
    EXPECT_NEAR(FindComponent<FloatingText>()->GetNode()->Position().x, eye->Position().x, 0.2f);
}

TEST_F(Effects, TextsEndWhenSomethingCoversTheBoard) {
    Merging::Put("FloatingTextPro_DragonPower_Up.node", R"({"name": "Power", "TextMesh": {}})");
    Play({"####", "####"});
    Ref<Node> signs = AddSigns(board);
    FloatingText::CreateDragonPowerUpAtLocation({1, 2, 0}, 1);
    Wait(0.5f);
    signs->SetActive(false);
    int ended = 0;
    FloatingText::CreateDragonPowerUpAtLocation({3, 2, 0}, 1);
    for (const Ref<FloatingText>& text : FindComponents<FloatingText>())
        text->AddCompleteCallback({text, [&] { ++ended; }});
    Wait(0.2f);
    EXPECT_EQ(Texts(), 0);
    EXPECT_EQ(ended, 2) << "their callbacks are called anyway";
}

TEST_F(Effects, TooManyOfAKindAreRemoved) {
    struct Case {
        const char* type;
        int leftOf16, leftOf17;
    };
    for (Case each : {Case{"MiscParticles", 0, 0}, {"ChestParticles", 16, 16}}) {
        Merging::Put("Sparks.node", R"({"name": "Sparks", "CriticalMassRemoval": {"m_removalType": ")" +
                                        std::string(each.type) +
                                        R"(", "m_objectToRemoveForOptimization": "."}})");
        auto count = [] { return FindComponents<CriticalMassRemoval>().Count(); };
        auto add = [&] {
            Globals::CreateFromPrefab("Sparks");
            RunFrame();
            RunFrame();
        };
        for (int i = 0; i < 15; ++i) add();
        EXPECT_EQ(count(), 15);
        add();
        EXPECT_EQ(count(), each.leftOf16) << each.type;
        add();
        EXPECT_EQ(count(), each.leftOf17) << each.type;
        List<Ref<CriticalMassRemoval>> left = FindComponents<CriticalMassRemoval>();
        for (const Ref<CriticalMassRemoval>& sparks : left) DestroyNow(sparks->GetNode());
        PrefabDB::Clear();
    }
}

TEST_F(Effects, TooManyBubblesStopBobbing) {
    Merging::Put(
        "Bubble.node",
        R"({"name": "Bubble", "Component_GameObjBaseAnimTween": {"m_TweenPosY": 1, "m_animTimePos": 1},
        "CriticalMassRemoval": {"m_removalType": "OrbFloatingAnim", "m_componentToRemoveForOptimization": "."}})");
    List<Ref<Node>> bubbles;
    auto moving = [&] {
        return std::ranges::count_if(bubbles.Items(),
                                     [](const Ref<Node>& each) { return Tweens::Count(each) > 0; });
    };
    for (int count : {15, 17}) {
        while (bubbles.Count() < count) bubbles.Add(Globals::CreateFromPrefab("Bubble"));
        Wait(0.1f);
        EXPECT_EQ(moving(), count == 15 ? 15 : 0);
    }
}

TEST_F(Effects, GlitterFollowsThePlayersSetting) {
    Merging::Put("Chest.node",
                 R"({"name": "Chest", "Component_EffectController": {"EffectObject": ["Glitter"]},
        "children": [{"name": "Glitter", "active": false}]})");
    Ref<Node> glitter = Globals::CreateFromPrefab("Chest")->Children().First();
    for (bool isOn : {true, false, true}) {
        Component_EffectController::S().EffectEnabled = isOn;
        Wait(1.1f);
        EXPECT_EQ(glitter->IsActiveSelf(), isOn);
    }
}

/// Only the effects setting switches its glow.
TEST_F(GameScreen, AHealingStatueGlowsOnlyWithEffectsOn) {
    auto kind = std::make_unique<MatchObjectDefinition>();
    kind->PrefabName = "Healer_Statue";
    MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
    Ref<DrawnObject> statue = DrawnObject::Create("Healer_Statue", CreateReason::Default);
    for (bool isOn : {false, true, false}) {
        Component_EffectController::S().EffectEnabled = isOn;
        Run(70);
        EXPECT_EQ(statue->GetNode()->Find("Glow")->IsActiveSelf(), isOn);
    }
}

TEST_F(Effects, ABurstAlwaysArrives) {
    Play({"##########", "##########"});
    Kind("Seed").RequiresCellPlacement = false;
    Ref<Node> target = Node::Create("Target");
    target->SetPosition({3, 1, 0});
    for (int i = 0; i < 20; ++i) {
        Ref<DrawnObject> seed = DrawnObject::Create("Seed", CreateReason::Particle);
        auto burst = seed->AddComponent<Component_BurstToTarget>();
        burst->Init(target, Vector2{0, 0});
        int frames = 0;
        for (; !burst->ReachedTarget() && frames < 600; ++frames) RunFrame();
        EXPECT_LT(frames, 600);
        EXPECT_GT(frames, 20);
        seed->DestroyDrawnObject_Immediate(DeathReasonID::ReachedTarget);
    }
}

TEST_F(Effects, AfterAFlashAllSpritesHaveTheFirstOnesMaterial) {
    Merging::Put("Resource_Material_HSV.material", R"({"_Hue": 0, "_Saturation": 1, "_Value": 1})");
    Ref<Node> node = Node::Create("Lamp");
    auto lamp = node->AddComponent<SpriteRenderer>();
    auto shade = Node::Create("Shade", node)->AddComponent<SpriteRenderer>();
    lamp->OwnMaterial()->SetQueue(7);
    Flasher::FlashWhite(node);
    ASSERT_TRUE(Flasher::IsFlashing(node));
    EXPECT_EQ(lamp->SharedMaterial(), shade->SharedMaterial());
    Wait(0.3f);
    EXPECT_FALSE(Flasher::IsFlashing(node));
    Flasher::Flash(node, HSV::BrightWhite, HSV::Blackout, 0.2f);
    Wait(0.1f);
    HSV half = *HSV::ExtractFrom(node);
    EXPECT_NEAR(half.S, 0.5f, 0.1f);
    EXPECT_NEAR(half.V, 4.5f, 1);
    Wait(0.2f);
    EXPECT_EQ(shade->Queue(), 7);
    EXPECT_EQ(lamp->SharedMaterial(), shade->SharedMaterial());

    // One may begin in the same frame in which the last one ends.
    Shared<Material> own = lamp->SharedMaterial();
    Tweens::Start(ValueTween{.seconds = 0.5f, .onStep = {node, [=](float) { Flasher::FlashWhite(node); }}});
    Wait(1);
    EXPECT_EQ(lamp->SharedMaterial(), own);
}

TEST_F(Effects, OverTheInterfaceTheyKeepTheirSizeAndFollowIt) {
    Merging::Put("Glitter.node",
                 R"({"name": "Glitter", "children": [{"name": "Dust", "ParticleSystem": {}}]})");
    Ref<Node> part = Node::Create("Button");
    part->SetLayer(5);
    part->SetPosition({100, 50, 0});
    auto widget = part->AddComponent<UiWidget>();
    Ref<Node> over = Globals::CreateParticlesOverUI("Glitter", widget, part);
    Ref<Node> beside = Globals::CreateUIParticles("Glitter", part);
    for (const Ref<Node>& effect : {over, beside}) {
        auto dust = effect->GetComponentInChildren<ParticleSystem>();
        EXPECT_EQ(dust->GetNode()->Layer(), 5);
        EXPECT_EQ(dust->GetNode()->WorldScale().x, 240);
    }
    part->SetPosition({-30, 10, 0});
    RunFrame();
    EXPECT_EQ(Vector2(over->Position()), (Vector2{-30, 10}));
    EXPECT_EQ(Vector2(beside->Position()), (Vector2{-30, 10}));
    EXPECT_EQ(over->GetComponentInChildren<ParticleSystem>()->Queue(), widget->Queue() + 1);
    EXPECT_GT(beside->GetComponentInChildren<ParticleSystem>()->Queue(), widget->Queue() + 1);

    Merging::Put("FloatingTextPro_DragonPower_Up.node", R"({"name": "Power", "TextMesh": {}})");
    FloatingText::CreateDragonPowerUpAtLocation({}, 1);
    Ref<FloatingText> text = FindComponent<FloatingText>();
    text->Reparent(part)->OverUI(widget);
    Wait(1);
    EXPECT_NEAR(text->GetNode()->WorldScale().x, 240, 1);
    Wait(1.2f);
    EXPECT_EQ(part->ChildCount(), 1);  // the glitter
}
