#include "loot/eggbank/ZoEggBankManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "foundation/GlobalHelpers.h"
#include "loot/eggbank/ZoDecisionEggManager.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/engine/ZoSaveLoad.h"

using Egg = ZoEggBankItemDefinition;

int ZoEggBankManager::GetCost() {
    FablecrestAppConfig::ZoEggBankVariant::Pricing pricing = GetAbTestVariant().pricing;
    return pricing.isFlat ? pricing.value : pricing.value * GetCollectedEggsCount();
}

bool ZoEggBankManager::AddEgg(bool notifyNow) {
    if (GetCollectedEggsCount() >= MaxEggs) return false;
    S().CollectedEggs.Add(Make<Egg>());
    if (notifyNow) ConfirmUpdate();
    return true;
}

void ZoEggBankManager::Open(Ref<Egg> egg, const std::string& name) {
    egg->Name = name;
    ConfirmUpdate();
    ZoSaveLoad::SaveEssentials();  // so that closing the game now doesn't draw again
}

void ZoEggBankManager::Reveal(Ref<Egg> egg) {
    std::string name = ZoDecisionEggManager::GetEggNameForSlot(EggContentSlot::Unopened);
    if (!name.empty()) Open(egg, name);
}

ZoRoyalEggBankContents ZoEggBankManager::OpenBank() {
    ZoRoyalEggBankContents contents{.rewardMysteryEgg = IsFull()};
    for (const std::string& name : GetEggNames()) contents.prefabs.Add(name);
    S().CollectedEggs.Clear();
    ConfirmUpdate();
    return contents;
}

Ref<Egg> ZoEggBankManager::GetEggAt(int index) {
    return index >= 0 && index < GetCollectedEggsCount() ? S().CollectedEggs[index].Get() : nullptr;
}

std::string ZoEggBankManager::GetRandomEggName() {
    Shared<Egg> egg = GlobalHelpers::RandomElement(S().CollectedEggs);
    return egg ? egg->Name : "";
}

bool ZoEggBankManager::Has(const std::string& name) {
    return std::ranges::any_of(S().CollectedEggs.Items(),
                               [&](const Shared<Egg>& egg) { return egg->Name == name; });
}

void ZoEggBankManager::LoadEggsFromSaveData(const std::vector<std::string>& names) {
    if (names.size() > size_t(MaxEggs))
        LogError("[EggBank] Tried to load more than MaxEggs from save data, count=" +
                 std::to_string(names.size()));
    S().CollectedEggs.Clear();
    for (size_t i = 0; i < std::min(names.size(), size_t(MaxEggs)); ++i)
        if (MatchObjectDefinition::S().Definitions.ContainsKey(names[i]))
            S().CollectedEggs.Add(Make<Egg>(names[i]));
}

std::vector<std::string> ZoEggBankManager::GetEggNames() {
    std::vector<std::string> names;
    for (const Shared<Egg>& egg : S().CollectedEggs) names.push_back(egg->Name);
    return names;
}
