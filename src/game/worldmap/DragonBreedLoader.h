#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "objects/merge/Rarity.h"

/// A breed of dragons. Its id is the chain key of its eggs and dragons.
struct DragonBreed {
    std::string id, type;
    RarityID rarity = RarityID::NONE;
    std::string shortNameKey;
    int sortOrder = 0;
};

/// The picture that represents a breed.
struct DragonHead {
    std::string id, img;
    int sort = 0;
    bool isSeen = false;  // the player has discovered the breed
    bool isHidden = false;
};

/// Reads the breeds from their table.
struct DragonBreedLoader {
    struct Statics {
        List<DragonBreed> breeds;              // in the order of the table
        List<DragonHead> HeadList;             // discovered ones first
        Map<std::string, DragonHead> HeadMap;  // by breed, as they were loaded
    };
    static Statics& S() { return Static<Statics>(); }

    static void Load();
    static void Register();
    /// The breed with that picture, or a name that no breed has.
    static std::string GetChainIDByImg(const std::string& img);
    static std::string GetImgByChainId(const std::string& chainId) { return S().HeadMap.Get(chainId).img; }
};
