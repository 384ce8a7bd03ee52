#pragma once
#include "board/grid/MapData.h"
#include "engine/core/Ref.h"

class Board;
class Component_FogArea;
class Level;
class LevelData;
enum class GameActionTypeID : int;
struct SaveData_FogMap;

/// Which places of the board lie under fog, and the areas that this fog forms. A place has no cell until its
/// fog is gone.
class FogMap {
public:
    static constexpr int k_maxFogToAnimate = 30;

    FogMap() = default;
    /// As the map has it, or as saved: the save knows what was cleared, the map what has fog at all.
    FogMap(const Board& board, const SaveData_FogMap* saved);

    // ---- While a level loads, in this order ----
    /// Lays the clouds over the board, with a marker for each area.
    void FinishInitialization(Ref<Board> board);
    /// Once the keyholes are there.
    void SetVisibilityOfFogUI();
    /// What was opened before goes on clearing.
    void AppearUnlockFogs();

    // ---- The places. What lies outside is reported, and clear ----
    FogGroupID GetFogGroupId(int x, int y) const { return m_fogMap.Get(x, y); }
    bool FoggedAt(int x, int y) const;
    bool IsClearAt(int x, int y) const { return !FoggedAt(x, y); }
    void Set(int x, int y, FogGroupID group);

    // ---- The areas ----
    UberDictionary<FogGroupID, Ref<Component_FogArea>> FogAreas{"FogAreas", "FogMap"};
    /// The further ones that are for sale, by their numbers 4 to 7. Given; nothing in the game reads it.
    Map<int, Ref<Component_FogArea>> PremiumFogAreas;
    /// None for a clear place, and outside.
    Ref<Component_FogArea> GetFogAreaAt(int x, int y) const;
    /// The first one that is for sale as this land; none without one.
    Ref<Component_FogArea> GetPremiumFogArea(GameActionTypeID land) const;

    /// The template of a cloud, by what lifts the fog.
    static std::string GetFogPrefabName(FogGroupID group, const LevelData& level);
    /// Remembers what the player opened: an added part of the map, and a group.
    void UnlockMap(FogGroupID group, const std::string& mapName);
    SaveData_FogMap GetSaveDataObject() const;

private:
    void Reconcile(const Board& board);
    void CreateFog();
    Ref<Component_FogArea> AreaOf(FogGroupID group);
    void ShowAddedPart(const std::string& mapName) const;

    Ref<Board> m_board;
    Grid<FogGroupID> m_fogMap;
    int m_totalFog = 0;  // decides how likely a cloud moves
    List<std::string> m_unlockedFogArea, m_unlockedFogAreaGroup;
};
