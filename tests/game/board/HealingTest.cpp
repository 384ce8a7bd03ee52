#include "SmallBoard.h"
#include "board/fog/Component_NeighborHealer.h"
#include "engine/core/Scene.h"
#include "engine/drawing/SpriteRenderer.h"
#include "fx/Flasher.h"
#include "level/Level.h"

/// Life particles with the strengths 5 and 15; the land's hit points are 10, 30 and 90.
struct Healing : SmallBoard {
    void SetUp() override {
        SmallBoard::SetUp();
        for (auto [name, strength] :
             {std::pair("Life_Particle_1_Root", 5.f), {"Life_Particle_2_Root", 15.f}}) {
            Put(std::string(name) + ".node",
                R"({"DrawnObject": {}, "Component_LifeParticle": {}, "Component_BurstToTarget": {}})");
            auto kind = std::make_unique<MatchObjectDefinition>();
            kind->PrefabName = name;
            kind->Strength = strength;
            kind->RequiresCellPlacement = false;
            kind->ImmuneToDeathComponent = true;
            kind->Categories.Add(CategoryID::LifeParticles);
            MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
        }
    }
    static void Wait(float seconds) {
        for (int frame = 0; frame < int(seconds * 60); ++frame) RunFrame();
    }
    void Release(const std::string& name, const std::vector<std::string>& map) {
        Open(map);
        level->LoadComplete = true;
        Game::S().CurrentLevel = level;
        Game::S().GameState = GameStateID::InLevel;
        DrawnObject::Create(name, CreateReason::Particle)->SetRootPosition(board->GetCell(0, 0)->Center());
        for (int i = 0; i < 60 * 12; ++i) RunFrame();
        EXPECT_TRUE(DrawnObject::GetAllDrawnObjects().IsEmpty());
    }
};

TEST_F(Healing, ExcessLifeFliesOnToTheNextCell) {
    Release("Life_Particle_2_Root", {"#1   3"});
    ASSERT_EQ(board->DeadCells.Count(), 1);
    Ref<Cell> other = board->GetCell(5, 0);
    EXPECT_EQ(other->DeathComponent()->GetSaveDataObject().m_HP_Target, 85);
    EXPECT_EQ(level->Points, 5);  // for the healed cell
}

TEST_F(Healing, WithoutDeadLandLifeIsWorthPoints) {
    Release("Life_Particle_2_Root", {"###"});
    EXPECT_EQ(level->Points, 15);
    level->UpdatePointsCount(-20);
    EXPECT_EQ(level->Points, 0);
    EXPECT_EQ(level->TotalPoints, 15u) << "the sum of all gains";
}

TEST_F(Healing, ACellRevivesOnceItsDeathMeterIsEmpty) {
    Open({"#3"});
    Ref<Cell> cell = board->GetCell(1, 0);
    auto death = cell->DeathComponent();
    death->HitByLifeParticle(89.5f, 1, 0);
    EXPECT_LE(death->GetSaveDataObject().m_HP_Target, 1) << "leaving now loses none of it";
    Wait(0.8f);
    EXPECT_EQ(death->Level(), 1) << "its level drops on the way";
    EXPECT_FALSE(death->DeadEnoughToSave());
    Wait(2);
    EXPECT_TRUE(cell->Dead()) << "half a point is missing";
    death->HitByLifeParticle(1, 1, 0);
    Wait(2);
    EXPECT_FALSE(cell->Dead());
}

TEST_F(Healing, HealedCellsReviveAsThePlayerLeavesAndSpareLifeIsSaved) {
    Open({"#13"});
    Game::S().CurrentLevel = level;
    Game::S().GameState = GameStateID::InLevel;
    MatchObjectDefinition::Find("Life_Particle_2_Root")->Saves = true;
    board->GetCell(1, 0)->DeathComponent()->HitByLifeParticle(25, 1, 0);
    Game::S().IsChangingScenes = true;
    board->FinishHealing();
    Wait(0.1f);
    EXPECT_FALSE(board->GetCell(1, 0)->Dead());
    EXPECT_TRUE(board->GetCell(2, 0)->Dead());
    EXPECT_EQ(level->Points, 5);
    EXPECT_EQ(DrawnObject::GetSaveList().Count(), 1);
}

TEST_F(Healing, AHealerActivatedAsThePlayerLeavesStillGivesItsPoints) {
    Open({"#12"});
    Game::S().CurrentLevel = level;
    Game::S().GameState = GameStateID::InLevel;
    flower.Event_AdjacentTileRestored = "NeighborHealerActivate";
    Ref<DrawnObject> object = NewObject(flower);
    object->AddComponent<Component_NeighborHealer>();
    Stand(object, 2, 0);
    Wait(0.1f);
    board->GetCell(1, 0)->DeathComponent()->HitByLifeParticle(10, 1, 0);
    board->FinishHealing();
    EXPECT_FALSE(board->GetCell(2, 0)->Dead());
    EXPECT_EQ(level->Points, 5 + 9);
}

TEST_F(Healing, AHealerIsUsedUpByTheCellsAroundIt) {
    struct Case {
        const char* map;
        bool isTapped;
        float seconds;  // until it heals the cells
    };
    for (Case each : {Case{"1#2", false, 10.8f}, {"1#2", true, 0.8f}, {"111", true, 0.8f}}) {
        if (board) DestroyNow(board->GetNode());
        Open({each.map});
        Game::S().CurrentLevel = level;
        Game::S().GameState = GameStateID::InLevel;
        level->LoadComplete = true;
        flower.PrefabName = "Healer";
        Ref<DrawnObject> object = NewObject(flower);
        auto healer = object->AddComponent<Component_NeighborHealer>();
        Stand(object, 1, 0);
        Wait(0.1f);
        if (each.isTapped) healer->Tapped();
        Wait(each.seconds - 0.2f);
        EXPECT_TRUE(healer) << each.map;
        EXPECT_FALSE(object->IsDying()) << each.map;
        Wait(0.3f);
        EXPECT_TRUE(object->IsDying()) << each.map;
        Wait(2);
        EXPECT_FALSE(board->GetCell(0, 0)->Dead()) << each.map;
        EXPECT_FALSE(board->GetCell(2, 0)->Dead()) << each.map;
    }
}

TEST_F(Healing, PartsOfAnObjectCanBeSwitchedOffOnDeadLand) {
    Put("Lamp.node", R"({"name": "Lamp", "Component_DisableOnDeath": {"target": "Light"},
                         "children": [{"name": "Light"}]})");
    Ref<Node> lamp = FindTemplate("Lamp")->Create();
    for (bool isDead : {false, true, false}) {
        if (isDead)
            lamp->AddComponent<Component_FilledWithDeath>()->InitDeadLevel(1, lamp, false);
        else
            Destroy(Ref<Component>(lamp->GetComponent<Component_FilledWithDeath>()));
        Wait(1.1f);
        EXPECT_EQ(lamp->Find("Light")->IsActiveSelf(), !isDead);
    }
}

TEST_F(Healing, ThingsOnDeadLandKeepTheirHue) {
    Put("Resource_Material_HSV.material", R"({"_Hue": 0, "_Saturation": 1, "_Value": 1})");
    Shared<Material> own = Material::Find("Resource_Material_HSV")->Copy();
    own->SetFloat("_Hue", 120);
    DeadLevel bleak{.Level = 1, .DeadSaturation = 0.3f, .DeadBrightness = 0.7f}, alike = bleak;
    Shared<Material> dead = bleak.GetSharedMaterialForSpriteAtDeadLevel(*own);
    EXPECT_EQ(dead->Hue(), 120);
    EXPECT_EQ(dead->Saturation(), 0.3f);
    EXPECT_EQ(dead, alike.GetSharedMaterialForHSV(120)) << "the material is shared";
    EXPECT_EQ(bleak.GetSharedMaterialForSpriteAtDeadLevel(*Material::Plain())->Hue(), 0);

    // Also things whose land dies while they light up.
    DeadLevel::Add(bleak);
    Ref<Node> thing = Node::Create("Thing");
    auto sprite = thing->AddComponent<SpriteRenderer>();
    sprite->SetSharedMaterial(own);
    Flasher::NudgeHue(thing, false);
    ASSERT_NE(sprite->SharedMaterial(), own);
    thing->AddComponent<Component_FilledWithDeath>()->InitDeadLevel(1, thing, false);
    Wait(0.5f);
    EXPECT_EQ(sprite->SharedMaterial(), dead);
}
