#pragma once
#include "board/grid/MapData.h"
#include "engine/core/Ref.h"

class Board;
class Component_FogArea;
class Level;
class LevelData;
enum class GameActionTypeID : int;
struct SaveData_FogMap;

/// Which places of the board lie under fog, and the areas that this fog forms. A place has no cell
/// until its fog has cleared.
class FogMap {
public:
    static constexpr int k_maxFogToAnimate = 30;

    FogMap() = default;
    /// From the map, or from a save: the save knows what was cleared, the map which places have fog at all.
    FogMap(const Board& board, const SaveData_FogMap* saved);

    // ---- While a level loads, in this order ----
    /// Lays the clouds over the board, with a marker for each area.
    void FinishInitialization(Ref<Board> board);
    /// Call it once the keyholes exist.
    void SetVisibilityOfFogUI();
    /// Continues clearing areas that were opened earlier.
    void AppearUnlockFogs();

    // ---- The places. Those outside count as clear ----
    FogGroupID GetFogGroupId(int x, int y) const { return m_fogMap.Get(x, y); }
    bool FoggedAt(int x, int y) const;
    bool IsClearAt(int x, int y) const { return !FoggedAt(x, y); }
    void Set(int x, int y, FogGroupID group);

    // ---- The areas ----
    UberDictionary<FogGroupID, Ref<Component_FogArea>> FogAreas{"FogAreas", "FogMap"};
    /// Further areas for sale, by their numbers 4 to 7. Given; nothing in the game reads it.
    Map<int, Ref<Component_FogArea>> PremiumFogAreas;
    /// None for clear places and outside the board.
    Ref<Component_FogArea> GetFogAreaAt(int x, int y) const;
    /// The first area for sale as this land, if any.
    Ref<Component_FogArea> GetPremiumFogArea(GameActionTypeID land) const;

    /// The template of a cloud, which depends on what lifts the fog.
    static std::string GetFogPrefabName(FogGroupID group, const LevelData& level);
    /// Records what the player opened: an added part of the map, and a group.
    void UnlockMap(FogGroupID group, const std::string& mapName);
    SaveData_FogMap GetSaveDataObject() const;

private:
    void Reconcile(const Board& board);
    void CreateFog();
    Ref<Component_FogArea> AreaOf(FogGroupID group);
    void ShowAddedPart(const std::string& mapName) const;

    Ref<Board> m_board;
    Grid<FogGroupID> m_fogMap;
    int m_totalFog = 0;  // decides how likely a cloud is to move
    List<std::string> m_unlockedFogArea, m_unlockedFogAreaGroup;
};
