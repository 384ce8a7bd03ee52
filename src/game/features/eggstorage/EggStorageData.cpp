#include "features/eggstorage/EggStorageData.h"

#include <algorithm>
#include <tuple>

#include "core/app/Faults.h"
#include "core/events/GameEvents.h"
#include "core/game/TableValues.h"
#include "data/RowReader.h"
#include "engine/text/Format.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ToastMgr.h"
#include "text/ScriptLocalization.h"
#include "worldmap/DragonBreedLoader.h"

namespace Texts = ScriptLocalization::Script;
using Egg = EggStorageData::Egg;

// ---- The table ----

void EggStorageCellDef::Describe(Fields<EggStorageCellDef>& fields) {
    using T = EggStorageCellDef;
    fields.Add("ID", &T::Index).Add<&T::UnlockType>().Add("Cost", &T::UnlockCost);
}
void EggStorageCellDef::LoadCellDefs() {
    S().Map.Clear();
    for (const ExcelRow& row : ExcelTextDatabaseLoader(ExcelTextDatabase::kESCell)) {
        if (!row["ID"].HasValue()) continue;
        auto cell = ReadRow<EggStorageCellDef>(row);
        S().Map.Set(cell.Index, cell);
    }
}
int EggStorageCellDef::TypeOf(int number) {
    auto cell = S().Map.Find(number);
    return cell ? cell->UnlockType : Points;
}

// ---- How many cells ----

namespace {
int PerRow() {
    return std::max(TableValues::Get().EggStorage_CellsPerRow, 1);
}
int Block() {
    return std::max(TableValues::Get().EggStorage_LockedCellSize, 1);
}
/// For that many cells, including locked ones, plus the grey ones below.
int RowsFor(int cells) {
    const TableValues& values = TableValues::Get();
    return std::min((cells + PerRow() - 1) / PerRow() + values.EggStorage_GrayRow, values.EggStorage_MaxRow);
}
}  // namespace

int EggStorageData::MaxSize() {
    return PerRow() * TableValues::Get().EggStorage_MaxRow;
}

int EggStorageData::CalculateTotalSize() const {
    int opened = _clientMaxSize, sold = _serverTotalSize;
    // If the player opened the fifth cell of a block, cells bought with points count up to the next for gems.
    int byPlayer = opened % 10 == 5 ? opened + 8 : opened;
    int byServer = opened > sold && opened - sold <= 2 ? opened : sold;
    return std::clamp(std::min(byPlayer, byServer), 0, MaxSize());
}
int EggStorageData::CalculateLockSize(int total) const {
    int initial = TableValues::Get().EggStorage_InitialCellSize;
    int locked = total <= initial ? Block() : Block() - (total - initial) % Block();
    return std::min(locked, MaxSize() - total);
}

EggStorageData::CellState EggStorageData::GetCellStateByIndex(int index, Egg egg) const {
    if (index >= TotalSize + _lockedSize) return CellState::Gray;
    if (index >= TotalSize) return CellState::Lock;
    return egg ? CellState::Normal : CellState::None;
}

void EggStorageData::UnlockCell(int count, bool force) {
    int end = std::min(count, MaxSize()), now = TotalSize, more = end - now;
    if (more < 1) return;
    if (more > _lockedSize && !force)
        return ReportFault(Format("大于锁的数量,无效 cellIndex={0},now={1},cnt={2},_lockedSize={3}", end, now,
                                  more, _lockedSize));
    _lockedSize = CalculateLockSize(end);
    int missing = RowsFor(end + Block()) * PerRow() - EggsInStorage.Count();
    if (missing > 0) EggsInStorage.AddRange(std::vector<Egg>(size_t(missing)));
    std::vector<int> opened;
    for (int i = end - 1; i >= now; --i) opened.push_back(i);
    EmptyIndex.insert(EmptyIndex.begin(), opened.begin(), opened.end());
    TotalSize = end;
}

void EggStorageData::OpenedHere(int count) {
    if (!std::ranges::count(_clientData, count)) _clientData.push_back(count);
    _clientMaxSize = count;
    _isDirty = true;
}
void EggStorageData::UnlockCellByGold(int count) {
    UnlockCell(count, false);
    OpenedHere(count);
}
void EggStorageData::UnlockCellByAds(int count) {
    OpenedHere(count);
    UnlockCell(CalculateTotalSize(), true);
}
void EggStorageData::UnlockCellWithServer(int serverSize) {
    _serverTotalSize = serverSize;
    UnlockCell(CalculateTotalSize(), false);
}

// ---- What is in them ----

void EggStorageData::Init(Names& dataSet, int totalSize, std::vector<int> clientData) {
    _serverTotalSize = totalSize;
    _clientData = std::move(clientData);
    _clientMaxSize = _clientData.empty() ? 0 : *std::ranges::max_element(_clientData);
    int total = CalculateTotalSize();
    _lockedSize = CalculateLockSize(total);
    EmptyIndex.clear();
    ChainSize.Clear();
    ChainLocate.Clear();

    int rows = std::max(RowsFor(total + Block()), TableValues::Get().EggStorage_MinRow);
    std::vector<Egg> eggs(size_t(rows * PerRow()));
    for (int i = total - 1; i >= 0; --i) {
        if (const std::string* name = dataSet.Find(i)) {
            eggs[size_t(i)] = MatchObjectDefinition::Find(*name);
            dataSet.Remove(i);
        }
        if (eggs[size_t(i)])
            CountChain(*eggs[size_t(i)], 1);
        else
            EmptyIndex.push_back(i);
    }
    EggsInStorage.Clear();
    EggsInStorage.AddRange(std::move(eggs));
    TotalSize = total;
    CalculateSize();
    _tempIndex = 0;
    _needArrange = true;
    _isDirty = false;
}

void EggStorageData::Reset() {
    Names nothing;
    Init(nothing, TableValues::Get().EggStorage_InitialCellSize, GetDefaultClientData());
    _isDirty = true;
}

void EggStorageData::CountChain(const MatchObjectDefinition& egg, int change) {
    int& size = ChainSize.GetOrAdd(egg.m_locKey_Chain);
    size += change;
    if (size <= 0) ChainSize.Remove(egg.m_locKey_Chain);
}

int EggStorageData::AddEgg(Egg egg) {
    if (!HasEnoughSpace(1)) return -1;
    int index = EmptyIndex.back();
    EmptyIndex.pop_back();
    CountChain(*egg, 1);
    _needArrange = _isDirty = true;
    EggsInStorage.Replace(index, egg);
    StorageUsedCnt = StorageUsedCnt + 1;
    return index;
}

Egg EggStorageData::RemoveEgg(int index) {
    Egg egg = EggsInStorage[index];
    if (!egg) return nullptr;
    EmptyIndex.insert(std::ranges::lower_bound(EmptyIndex, index, std::greater()), index);
    CountChain(*egg, -1);
    _needArrange = _isDirty = true;
    EggsInStorage.Replace(index, nullptr);
    StorageUsedCnt = StorageUsedCnt - 1;
    return egg;
}

void EggStorageData::CalculateSize() {
    int used = 0;
    for (int i = 0; i < TotalSize; ++i) used += bool(EggsInStorage[i]);
    StorageUsedCnt = used;
}

int EggStorageData::GetEmptyCnt() const {
    return std::max(int(EmptyIndex.size()) - _tempIndex, 0);
}

EggStorageData::Names EggStorageData::GetAllEggs() const {
    Names names;
    for (int i = 0; i < TotalSize; ++i)
        if (EggsInStorage[i]) names.Set(i, EggsInStorage[i]->PrefabName);
    return names;
}

namespace {
/// Families stay together, in the order of the dragon book's heads.
auto PlaceOf(Egg egg) {
    const std::string& chain = egg->m_locKey_Chain;
    auto head = DragonBreedLoader::S().HeadMap.Find(chain);
    int family = head ? head->sort : egg->CollectionBookSortOrder;
    return std::tuple(family, chain, egg->ChainPosition, std::string(egg->PrefabName));
}
}  // namespace

void EggStorageData::Arrange(bool toast) {
    if (EggsInStorage.Count() == 0) return;
    if (!_needArrange || StorageUsedCnt == 0) {
        if (toast) ToastMgr::Toast(Texts::NeedNoSorting());
        return;
    }
    std::vector<Egg> eggs;
    for (int i = 0; i < TotalSize; ++i)
        if (EggsInStorage[i]) eggs.push_back(EggsInStorage[i]);
    std::ranges::sort(eggs, {}, &PlaceOf);

    std::vector<std::string> chains;
    for (const auto& chain : ChainSize) chains.push_back(chain.key);
    GameEvent_EggStorageArrangeStart::Fire(chains);
    ChainLocate.Clear();
    EmptyIndex.clear();
    int used = int(eggs.size());
    for (int i = TotalSize - 1; i >= used; --i) EmptyIndex.push_back(i);
    eggs.resize(size_t(TotalSize.Get()));
    for (int i = 0, first = 0; i < int(eggs.size()); ++i) {
        Egg egg = eggs[size_t(i)];
        if (egg != EggsInStorage[i]) EggsInStorage.Replace(i, egg);
        if (i >= used) continue;
        if (!ChainLocate.Contains(egg->m_locKey_Chain)) ChainLocate.Set(egg->m_locKey_Chain, i);
        if (i + 1 < used && eggs[size_t(i) + 1] == egg) continue;
        GameEvent_EggStorageArrange::Fire(egg, first, i + 1);
        first = i + 1;
    }
    GameEvent_EggStorageArrangeEnd::Fire();
    _needArrange = false;
    _isDirty = true;
    if (toast) ToastMgr::Toast(Texts::SortingComplete());
}
