#include "objects/merge/DiscoveryChain.h"

#include <fmt/format.h>

#include "core/app/Faults.h"
#include "engine/core/Log.h"
#include "foundation/GlobalHelpers.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "text/LanguageManager.h"

Ptr<DiscoveryChain> DiscoveryChain::Find(const std::string& key) {
    return S().DiscoveryChains[key];
}

Ptr<DiscoveryChain> DiscoveryChain::AddToChain(Definition definition) {
    if (!definition->HasChain) return nullptr;
    const std::string& key = definition->EnglishChainName;
    Ptr<DiscoveryChain> chain = Find(key);
    if (definition->ChainPosition == 1) {
        if (chain)
            LogError(fmt::format("重复的发现链[{}] 相关预制体[{}] ,有两个 链位置是1的物品", key,
                                 definition->PrefabName));
        S().owned.Items().push_back(std::make_unique<DiscoveryChain>());
        DiscoveryChain* made = S().owned.Items().back().get();
        if (!chain) S().DiscoveryChains.Add(key, made);
        chain = made;
    } else if (!chain) {
        ReportFault(fmt::format(
            "添加物品发现链的时候发生错误[{},{}]道具[{}]没有该`道具链`[{}]的数据,是否在`道具链`中的位置没有从"
            "1开始?ChainPosition=[{}]",
            definition->EnglishName, definition->ChainPosition, definition->PrefabName, key,
            definition->ChainPosition));
        return nullptr;
    }
    chain->Add(definition);
    return chain;
}

void DiscoveryChain::Add(Definition definition) {
    int position = definition->ChainPosition;
    if (position < 1 || position > k_MAX_CHAIN_PLANNED_FOR)
        return ReportFault(fmt::format("[{}].[{}]在发现链上的位置不合法 [1,{}", definition->PrefabName,
                                       position, k_MAX_CHAIN_PLANNED_FOR));
    Definition& slot = Chain[size_t(position - 1)];
    if (slot)
        return ReportFault(
            fmt::format("此物品和另一个物品在发现链里使用了相同的位置[{}].[{}]在 "
                        "Object Definition data里修改这个问题",
                        definition->PrefabName, position));
    slot = definition;
    ++ChainSize;
}

DiscoveryChain::Definition DiscoveryChain::GetNextAfter(Definition member) const {
    int next = member->ChainPosition;
    return next >= 0 && next < ChainSize ? Chain[size_t(next)] : nullptr;
}

DiscoveryChain::Definition DiscoveryChain::GetChainSiblingAtIndex(Definition definition,
                                                                  int chainOrder1Based) {
    Ptr<DiscoveryChain> chain = definition ? Find(definition->EnglishChainName) : nullptr;
    if (!chain) return nullptr;
    if (chainOrder1Based < 1 || chainOrder1Based > chain->ChainSize) {
        ReportFault(
            chainOrder1Based < 1
                ? "DiscoveryChain::GetChainSiblingAtIndex() was given a chainOrder1Based that was 0, which "
                  "is not allowed. These are 1-based. In chain: " +
                      definition->EnglishChainName
                : fmt::format("DiscoveryChain::GetChainSiblingAtIndex() was given a chainOrder1Based that "
                              "was greater than the size of the chain: {} in chain: {}",
                              chainOrder1Based, definition->EnglishChainName));
        return nullptr;
    }
    return chain->Chain[size_t(chainOrder1Based - 1)];
}

DiscoveryChain::Definition DiscoveryChain::GetRandomWithoutSelf(Definition member) const {
    List<Definition> others;
    for (int i = 0; i < ChainSize; ++i)
        if (i != member->ChainPosition - 1) others.Add(Chain[size_t(i)]);
    return GlobalHelpers::RandomElement(others);
}

List<DiscoveryChain::Definition> DiscoveryChain::GetHigherDefinition(Definition definition) {
    List<Definition> higher{definition};
    if (Ptr<DiscoveryChain> chain = Find(LanguageManager::GetEnglish(definition->m_locKey_Chain)))
        for (int i = std::max(definition->ChainPosition, 0); i < chain->ChainSize; ++i)
            higher.Add(chain->Chain[size_t(i)]);
    return higher;
}

bool DiscoveryChain::IsDiscoveredBreed(const std::string& term) {
    Ptr<DiscoveryChain> chain = Find(LanguageManager::GetEnglish(term));
    if (!chain) return false;
    for (int i = 0; i < chain->ChainSize; ++i) {
        Definition member = chain->Chain[size_t(i)];
        if (!member) {
            ReportFault("null chain -> " + term);
            return false;
        }
        if (member->m_discoveryState == DiscoveryItemStateID::JustDiscoveredAndUnlockable ||
            (member->m_discoveryState == DiscoveryItemStateID::Discovered && !member->IsEgg))
            return true;
    }
    return false;
}

std::string DiscoveryChain::GetMaxDiscoveredVezByChain(const std::string& term) {
    Ptr<DiscoveryChain> chain = Find(LanguageManager::GetEnglish(term));
    for (int i = chain ? chain->ChainSize - 1 : 0; i > 0; --i) {
        Definition member = chain->Chain[size_t(i)];
        if (member && !member->IsEgg &&
            member->m_discoveryState >= DiscoveryItemStateID::JustDiscoveredAndUnlockable)
            return member->PrefabName;
    }
    return {};
}
