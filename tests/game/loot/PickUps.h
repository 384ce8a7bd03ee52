#pragma once
#include "loot/Currencies.h"
#include "objects/behaviours/CustomCalls.h"
#include "tests/game/objects/merge/Merging.h"

/// Seeds are worth 40 each, and there is a store for 100 stone.
struct PickUps : Merging {
    void SetUp() override {
        Merging::SetUp();
        Put("Stone_Overflow.node", R"({"name": "Stone_Overflow", "DrawnObject": {}})");
        auto overflow = std::make_unique<MatchObjectDefinition>();
        overflow->PrefabName = "Stone_Overflow";
        overflow->UsesDynamicStrength = overflow->Saves = true;
        MatchObjectDefinition::AddDefinitionToDictionary(std::move(overflow));
        Kind("Seed").Strength = 40.9f;
        Currencies::S().CurrencyCaps.Set(CurrencyID::Stone, 100);
        Currencies::S().CurrencyCaps.Set(CurrencyID::Energy, 7);
    }
    using Merging::Put;

    bool Tap(const char* hook, int column = 0) {
        Ref<DrawnObject> stone = Put("Seed", column, 0);
        RunFrame();
        bool isTaken = CustomCalls::Run(hook, stone);
        for (int i = 0; i < 3; ++i) RunFrame();
        EXPECT_EQ(!stone, isTaken);
        if (stone) stone->DestroyDrawnObject_Immediate(DeathReasonID::Debug);
        return isTaken;
    }
    static int Stone() { return Currencies::GetCurrencyAmount(CurrencyID::Stone); }
};
