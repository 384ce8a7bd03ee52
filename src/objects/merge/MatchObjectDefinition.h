#pragma once
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/List.h"
#include "engine/core/Static.h"
#include "foundation/UberDictionary.h"
#include "objects/merge/CategoryID.h"

ENUM(MatchObjectDefinitionTypeID, Base, Monster, Enemy, Trash)

/// A kind of things that can stand on the board, as the designers' table describes it.
class MatchObjectDefinition {
public:
    struct Statics {
        /// By the name of their templates.
        UberDictionary<std::string, Ptr<MatchObjectDefinition>> Definitions{"Definitions",
                                                                            "MatchObjectDefinition.cs"};
    };
    static Statics& S() { return Static<Statics>(); }
    virtual ~MatchObjectDefinition() = default;

    std::string PrefabName;
    MatchObjectDefinitionTypeID Type = MatchObjectDefinitionTypeID::Base;
    List<CategoryID> Categories;
    int CollectionBookSortOrder = 0;
    bool IsEgg = false;

    int WidthInTiles = 1, HeightInTiles = 1;
    bool RequiresCellPlacement = true;
    bool CanNotDestruction = false;  // no trash can takes it

    std::string EnglishChainName;
    bool HasChain = false;
    int ChainPosition = -1;

    std::string WinProxyName;  // what stands in its place on a map that was won before
};
