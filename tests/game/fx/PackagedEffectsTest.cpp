#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "engine/core/Frame.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/files/Places.h"
#include "engine/templates/Template.h"

TEST(PackagedEffects, EndSoonExceptForThoseThatTheirCreatorEnds) {
    const std::set<std::string> lasting{"ParticleRoot_ChimneySmoke",
                                        "ParticleRoot_KeyholePendingMatch",
                                        "ParticleRoot_LevelIsDying",
                                        "ParticleRoot_LevelLootOrb",
                                        "ParticleRoot_WinObject",
                                        "ParticleRoot_Zzz",
                                        "ParticleRoot_TileDeadeningInProgress"};
    std::vector<Ref<Node>> effects;
    for (const auto& file : std::filesystem::directory_iterator(Places::Package()))
        if (std::string name = file.path().stem(); name.starts_with("ParticleRoot_") || name == "FireworksFX")
            effects.push_back(FindTemplate(name)->Create());
    EXPECT_GT(effects.size(), lasting.size());
    for (int frame = 0; frame < 60 * 4; ++frame) RunFrame();
    for (const std::string& name : lasting) {
        auto effect = std::ranges::find_if(
            effects, [&](auto& node) { return node && node->Name() == name + "(Clone)"; });
        ASSERT_NE(effect, effects.end()) << name;
        EXPECT_GT((*effect)->GetComponent<ParticleSystem>()->ParticleCount(), 0) << name;
        std::erase(effects, *effect);
    }
    for (const Ref<Node>& rest : effects) EXPECT_FALSE(rest) << rest->Name();
}
