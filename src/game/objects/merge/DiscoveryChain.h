#pragma once
#include <array>
#include <memory>
#include <string>

#include "engine/core/List.h"
#include "engine/core/Static.h"
#include "foundation/UberDictionary.h"

class MatchObjectDefinition;

/// The kinds of one family in the order in which merges climb: positions 1 to 18.
class DiscoveryChain {
public:
    static constexpr int k_MAX_CHAIN_PLANNED_FOR = 18;
    using Definition = Ptr<MatchObjectDefinition>;

    struct Statics {
        /// By the family's key. A second chain of the same family isn't in here.
        UberDictionary<std::string, DiscoveryChain*> DiscoveryChains{"Discovery Chains", "DiscoveryChain.cs"};
        List<std::unique_ptr<DiscoveryChain>> owned;
    };
    static Statics& S() { return Static<Statics>(); }

    /// Adds a definition to its family. The one at position 1 must come first.
    static Ptr<DiscoveryChain> AddToChain(Definition definition);
    void Add(Definition definition);
    /// Positions above this are never returned, so a gap in the chain hides its last members.
    int ChainSize = 0;
    std::array<Definition, k_MAX_CHAIN_PLANNED_FOR> Chain;

    /// None for the last one.
    Definition GetNextAfter(Definition member) const;
    static Definition GetChainSiblingAtIndex(Definition definition, int chainOrder1Based);
    /// None for the only one.
    Definition GetRandomWithoutSelf(Definition member) const;
    /// The definition itself, then those above it.
    static List<Definition> GetHigherDefinition(Definition definition);

    // By the term of a family's name.
    static bool IsDiscoveredBreed(const std::string& term);
    /// The template of the highest member that the player knows, not counting the first.
    static std::string GetMaxDiscoveredVezByChain(const std::string& term);

private:
    static Ptr<DiscoveryChain> Find(const std::string& key);
};
