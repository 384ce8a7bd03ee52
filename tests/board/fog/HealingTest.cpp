#include "board/fog/Component_LifeParticle.h"
#include "tests/objects/merge/Merging.h"

struct Healing : Merging {
    void SetUp() override {
        Merging::SetUp();
        int strength = 1;
        for (const char* name : {"Life_Particle_1_Root", "Life_Particle_2_Root", "Life_Particle_3_Root"}) {
            Merging::Put(
                std::string(name) + ".node",
                R"({"DrawnObject": {}, "Component_BurstToTarget": {}, "Component_LifeParticle": {}})");
            auto kind = std::make_unique<MatchObjectDefinition>();
            kind->PrefabName = name;
            kind->Strength = float(strength);
            kind->RequiresCellPlacement = false;
            kind->Categories.Add(CategoryID::LifeParticles);
            MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
            strength *= 5;
        }
    }
    void Release(const std::string& name) {
        DrawnObject::Create(name, CreateReason::Particle)->SetRootPosition(board->GetCell(0, 0)->Center());
    }
};

TEST_F(Healing, LifeParticlesHealAndWhatIsLeftOverFliesOn) {
    Play({"######", "##11##"});  // ten hit points each
    Release("Life_Particle_3_Root");
    Wait(10);
    EXPECT_EQ(board->DeadCells.Count(), 0);  // 10 of 25, then 10 of the 15 that were left
    EXPECT_EQ(Count("Life_Particle_1_Root") + Count("Life_Particle_2_Root") + Count("Life_Particle_3_Root"),
              0);
    // 2 cells that live again give 5 points each, and the last 5 of the strength have nothing to heal.
    EXPECT_EQ(level->Points, 15);
}

TEST_F(Healing, AWeakParticleIsNotEnough) {
    Play({"######", "##1###"});
    Release("Life_Particle_2_Root");
    Wait(6);
    EXPECT_EQ(board->DeadCells.Count(), 1);
    Release("Life_Particle_2_Root");
    Wait(6);
    EXPECT_EQ(board->DeadCells.Count(), 0);
}
