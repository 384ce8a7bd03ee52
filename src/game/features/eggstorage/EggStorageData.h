#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Map.h"
#include "engine/core/Observable.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"

class MatchObjectDefinition;

/// A cell that storage points can't buy: a row of the table.
struct EggStorageCellDef {
    enum UnlockTypes { Points, Gold, Film };  // also selects the cell's sign

    struct Statics {
        ::Map<int, EggStorageCellDef> Map;  // by number
    };
    static Statics& S() { return Static<Statics>(); }
    static void LoadCellDefs();
    static int TypeOf(int number);
    static void Describe(Fields<EggStorageCellDef>& fields);

    int Index = 0;  // its number, from 1
    int UnlockType = Points;
    int UnlockCost = 0;  // in gems
};

/// The cells of the egg storage: first the usable ones, then some that can be bought, then grey ones. A cell
/// only stores an object's kind.
///
/// The number of usable cells follows from what the server sold and what the player opened here, for gems or
/// films. So they must be sold in the table's order: others would be lost at the next load.
class EggStorageData : public Object {
public:
    using Egg = Ptr<MatchObjectDefinition>;
    using Names = Map<int, std::string>;  // names of kinds, by cell
    enum class CellState { None, Normal, Lock, Gray };

    /// Entries that find a place are removed from the map.
    void Init(Names& dataSet, int totalSize, std::vector<int> clientData);
    static std::vector<int> GetDefaultClientData() { return {5}; }
    void Reset();  // empties it, as for a new player
    static int MaxSize();

    // ---- What is in it ----
    /// Returns the cell, or -1 if the storage is full.
    int AddEgg(Egg egg);
    /// None if the cell is empty.
    Egg RemoveEgg(int index);
    bool HasEnoughSpace(int count) const { return int(EmptyIndex.size()) - _tempIndex >= count; }
    int GetEmptyCnt() const;
    /// Recounts its contents.
    void CalculateSize();
    Names GetAllEggs() const;
    /// Sorts it, with the free cells at the end; the toast tells the player.
    void Arrange(bool toast);
    bool HasChain(const std::string& chain) const { return ChainSize.Contains(chain); }
    /// The chain's first cell, as of the last sorting.
    int GetIndexByChain(const std::string& chain) const { return ChainLocate.Get(chain); }

    // ---- Its cells ----
    CellState GetCellStateByIndex(int index, Egg egg) const;
    int CalculateTotalSize() const;
    int LockedSize() const { return _lockedSize; }
    // Each takes the resulting number of cells.
    void UnlockCell(int count, bool force);
    void UnlockCellByGold(int count);
    void UnlockCellByAds(int count);
    void UnlockCellWithServer(int serverSize);
    const std::vector<int>& GetClientData() const { return _clientData; }

    Observable<bool> IsUnlocked;  // the player has paid for the storage
    Observable<bool> HasShown;    // its boat is visible
    Observable<int> TotalSize, StorageUsedCnt;
    ObservableList<Egg> EggsInStorage;  // of all cells, in whole rows
    int _tempIndex = 0;                 // free cells reserved for eggs on their way
    /// Something has changed since the load. Never reset: a save in progress may give way to a newer one.
    bool _isDirty = false;

private:
    int CalculateLockSize(int total) const;
    void OpenedHere(int count);
    void CountChain(const MatchObjectDefinition& egg, int change);

    std::vector<int> EmptyIndex;  // free cells in reverse order
    Map<std::string, int> ChainSize, ChainLocate;
    int _lockedSize = 0;
    bool _needArrange = false;
    int _serverTotalSize = 0, _clientMaxSize = 0;
    std::vector<int> _clientData;  // each size reached by the player's own unlocking
};
