#include "SmallBoard.h"
#include "level/Level.h"

/// Particles of life with the strengths 5 and 15; the land's hit points are 10, 30 and 90.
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

TEST_F(Healing, WhatIsTooMuchForOneCellFliesOnToTheNext) {
    Release("Life_Particle_2_Root", {"#1   3"});
    ASSERT_EQ(board->DeadCells.Count(), 1);
    Ref<Cell> other = board->GetCell(5, 0);
    EXPECT_EQ(other->DeathComponent()->GetSaveDataObject().m_HP_Target, 85);
    EXPECT_EQ(level->Points, 5);  // for the cell that lives again
}

TEST_F(Healing, WithoutDeadLandLifeIsWorthPoints) {
    Release("Life_Particle_2_Root", {"###"});
    EXPECT_EQ(level->Points, 15);
}
