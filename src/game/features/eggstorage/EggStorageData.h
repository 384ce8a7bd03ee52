#pragma once
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Map.h"
#include "engine/core/Observable.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"

class MatchObjectDefinition;

/// A cell that isn't bought with storage points: a row of the table.
struct EggStorageCellDef {
    enum UnlockTypes { Points, Gold, Film };  // also the cell's sign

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

/// The cells of the egg storage: those that can be used, then some that can be bought, then grey ones. A
/// cell holds an object as its mere kind.
///
/// How many can be used follows from what the server sold and from what the player opened here, for gems or
/// films. So the order in which the table sells them matters: others would be lost at the next load.
class EggStorageData : public Object {
public:
    using Egg = Ptr<MatchObjectDefinition>;
    using Names = Map<int, std::string>;  // of kinds, by cell
    enum class CellState { None, Normal, Lock, Gray };

    /// What finds a place leaves the map.
    void Init(Names& dataSet, int totalSize, std::vector<int> clientData);
    static std::vector<int> GetDefaultClientData() { return {5}; }
    void Reset();  // to an empty one, as everybody begins with
    static int MaxSize();

    // ---- What is in it ----
    /// The cell, or -1 when it is full.
    int AddEgg(Egg egg);
    /// None for an empty cell.
    Egg RemoveEgg(int index);
    bool HasEnoughSpace(int count) const { return int(EmptyIndex.size()) - _tempIndex >= count; }
    int GetEmptyCnt() const;
    /// Counts what is in it.
    void CalculateSize();
    Names GetAllEggs() const;
    /// In order, with the free cells behind; the toast tells the player.
    void Arrange(bool toast);
    bool HasChain(const std::string& chain) const { return ChainSize.Contains(chain); }
    /// The first cell of the chain, as they were put in order last.
    int GetIndexByChain(const std::string& chain) const { return ChainLocate.Get(chain); }

    // ---- Its cells ----
    CellState GetCellStateByIndex(int index, Egg egg) const;
    int CalculateTotalSize() const;
    int LockedSize() const { return _lockedSize; }
    // Each takes the number of cells that there are then.
    void UnlockCell(int count, bool force);
    void UnlockCellByGold(int count);
    void UnlockCellByAds(int count);
    void UnlockCellWithServer(int serverSize);
    const std::vector<int>& GetClientData() const { return _clientData; }

    Observable<bool> IsUnlocked;  // the player has paid for the storage
    Observable<bool> HasShown;    // its boat is there
    Observable<int> TotalSize, StorageUsedCnt;
    ObservableList<Egg> EggsInStorage;  // of all cells, in whole rows
    int _tempIndex = 0;                 // free cells that are promised to eggs on their way
    /// Something changed since the load. It stays so: a save that was begun may give way to a newer one.
    bool _isDirty = false;

private:
    int CalculateLockSize(int total) const;
    void OpenedHere(int count);
    void CountChain(const MatchObjectDefinition& egg, int change);

    std::vector<int> EmptyIndex;  // the free cells, the first one last
    Map<std::string, int> ChainSize, ChainLocate;
    int _lockedSize = 0;
    bool _needArrange = false;
    int _serverTotalSize = 0, _clientMaxSize = 0;
    std::vector<int> _clientData;  // each size that the player opened here
};
