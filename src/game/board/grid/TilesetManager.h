#pragma once
#include <string>

#include "data/FogGroupID.h"
#include "engine/core/Static.h"
#include "foundation/UberDictionary.h"
#include "objects/PrefabDB.h"

/// What can be at one place of a map. All places with the same tile share it.
struct TiledTile {
    static constexpr int k_TILE_ID_NOT_SET = -1;

    bool IsFiller = false;  // covered by a larger object whose name is at another cell
    int ID = k_TILE_ID_NOT_SET;
    PrefabRef _prefabRef;
    const std::string& PrefabName() const { return _prefabRef.Name(); }
    int DeadLevelValue = 0;
    FogGroupID FogGroup = FogGroupID::NONE;
    bool IsStartingCameraLocation = false;
    std::string WorkID;
};

/// Tiles for maps, by their ids within the set.
struct TiledTileset {
    std::string ID;
    int NumTileSlots = 0;
    UberDictionary<int, TiledTile> Tiles{"Tiles", "TiledTileset"};

    bool HasTile(int localId) const { return Tiles.ContainsKey(localId); }
    /// Reports an error and returns none for an unknown id.
    Ptr<TiledTile> operator[](int localId);
};

/// The tilesets of the game, each read when a map first names it.
struct TilesetManager {
    UberDictionary<std::string, TiledTileset> Tilesets{"Tilesets", "TilesetManager"};

    static TilesetManager& Instance() { return Static<TilesetManager>(); }
    static void Register();
    /// Reports an error and returns none if it can't be read.
    Ptr<TiledTileset> GetTileset(const std::string& name);
};
