#include "features/eggstorage/Component_NGUI_EggStorage.h"

#include <algorithm>
#include <cmath>

#include "core/events/GameEvents.h"
#include "core/game/TableValues.h"
#include "engine/templates/Template.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiSprite.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "loot/Currencies.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"
#include "worldmap/book/BreedHeads.h"

namespace {
EggStorageMgr& Storage() {
    return EggStorageMgr::GetInstance();
}
int PerRow() {
    return std::max(TableValues::Get().EggStorage_CellsPerRow, 1);
}
}  // namespace

// ---- A cell ----

void Component_EggStorageCell::Describe(Fields<Component_EggStorageCell>& fields) {
    using T = Component_EggStorageCell;
    fields.Require<&T::icon>().Require<&T::UnlockIcon>();
    fields.Handler<&T::OnTap>();
}

void Component_EggStorageCell::ShowCell(int index) {
    const EggStorageData& data = Storage().StorageData;
    _index = index;
    _eggDefinition = data.EggsInStorage[index];
    _state = data.GetCellStateByIndex(index, _eggDefinition);
    bool isLocked = _state == CellState::Lock;
    constexpr Color k_locked{0.88f, 0.9f, 0.92f, 1};
    GetComponent<UiButton>()->SetNormalColor(isLocked ? k_locked : Color());
    SetAlpha(GetComponent<UiWidget>(), _state == CellState::Gray ? 0.5f : 1);
    Show(icon, _state == CellState::Normal);
    if (_state == CellState::Normal)
        icon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(_eggDefinition->PrefabName));
    int type = EggStorageCellDef::TypeOf(index + 1);
    for (int i = 0; i < UnlockIcon.Count(); ++i) Show(UnlockIcon[i], isLocked && i == type);
}

void Component_EggStorageCell::OnTap() {
    if (_state == CellState::Normal) Storage().RemoveEgg(_index, _eggDefinition).Forget();
    if (_state == CellState::Lock) Storage().TryUnlockCell(_index);
}

// ---- The storage ----

void Component_NGUI_EggStorage::Describe(Fields<Component_NGUI_EggStorage>& fields) {
    using T = Component_NGUI_EggStorage;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::LockedContainer>().Require<&T::IndexContainer>();
    fields.Require<&T::UnlockedContainer>().Require<&T::Point>();
    fields.Require<&T::StoragePoints>().Require<&T::StorageCnts>();
    fields.Require<&T::EggNumOnHomeGrounds>().Require<&T::ScrollView>();
    fields.Require<&T::StorageGrid>().Add<&T::cellSize>();
    fields.Handler<&T::Unlock>().Handler<&T::Locate>().Handler<&T::Arrange>();
    fields.Handler<&T::EnterStorage>().Handler<&T::GoToMagicPool>();
}

void Component_NGUI_EggStorage::Start() {
    EggStorageData& data = Storage().StorageData;
    data.IsUnlocked.Subscribe({this, [this](bool) { ShowPage(); }});
    data.StorageUsedCnt.Subscribe({this, [this](int) { ShowCounts(); }});
    data.TotalSize.Subscribe({this, [this](int) { ShowCounts(); }});
    data.EggsInStorage.Subscribe({this, [this](const auto&) { m_isStale = true; }});
    Currencies::S().ReactiveEggStorage.Subscribe(
        {this, [this](int points) { SetText(StoragePoints, std::to_string(points)); }});
    Currencies::S().ReactiveSteam.Subscribe(
        {this, [this](int steam) { SetText(Point, std::to_string(steam)); }});
    GameEventMagicPoolChanged::Listen({this, &Component_NGUI_EggStorage::OnMagicChanged});
    ShowCells();
    ScrollView->ResetPosition();
    m_startY = StorageGrid->GetNode()->LocalPosition().y;
    Scroll(Storage().lastScrollViewY);
}

void Component_NGUI_EggStorage::OnDisable() {
    Storage().lastScrollViewY = StorageGrid->GetNode()->LocalPosition().y - m_startY;
    Storage().SaveSetting();
    Component_NGUI_ModalDialog_ThreeButton::OnDisable();
}

/// It closes with the magic that has just ended.
void Component_NGUI_EggStorage::OnMagicChanged() {
    if (!MagicPoolMgr::Instance().IsMagicEnabled() && m_definition) CloseButtonPressed();
}

void Component_NGUI_EggStorage::ShowPage() {
    bool isOpen = Storage().StorageData.IsUnlocked;
    Show(LockedContainer, !isOpen);
    Show(IndexContainer, isOpen && m_isIntroduced);
    Show(UnlockedContainer, isOpen && !m_isIntroduced);
}
void Component_NGUI_EggStorage::ShowCounts() {
    const EggStorageData& data = Storage().StorageData;
    SetText(StorageCnts, Format("{0}/{1}", data.StorageUsedCnt.Get(), data.TotalSize.Get()));
    m_isStale = true;
}

void Component_NGUI_EggStorage::Unlock() {
    AskToUnlock().Forget();
}
Task<> Component_NGUI_EggStorage::AskToUnlock() {
    m_isIntroduced = true;  // explained when first opened
    bool isOpen = co_await Storage().TryUnlockStorage();
    if (!isOpen) m_isIntroduced = false;
}
void Component_NGUI_EggStorage::EnterStorage() {
    m_isIntroduced = false;
    ShowPage();
}
void Component_NGUI_EggStorage::GoToMagicPool() {
    EnterStorage();
    PopupManager::Show(
        Make<MagicPool_ModalDef>(MagicPool_ModalDef::OnFeature, std::atoi(MagicPoolMgr::k_quickEgg)));
}

void Component_NGUI_EggStorage::Arrange() {
    Storage().StorageData.Arrange(true);
}
void Component_NGUI_EggStorage::Locate() {
    auto isThere = [](const std::string& chain) { return Storage().StorageData.HasChain(chain); };
    auto choice = Make<BreedHeadsDefinition>(
        isThere, Callback<void(std::string)>{
                     this, [this](std::string chain) { ScrollToChain(std::move(chain)).Forget(); }});
    choice->WhyLocked = ScriptLocalization::Get("Misc/Level_NoEggs");
    PopupManager::Show(choice);
}
Task<> Component_NGUI_EggStorage::ScrollToChain(std::string chain) {
    int row = co_await Storage().LocateChainId(std::move(chain));
    if (row >= 0) Scroll2Line(row);
}

// ---- The list ----

void Component_NGUI_EggStorage::Scroll(float way) {
    float most = std::max(StorageGrid->Size().y - ScrollView->Panel()->Region().height, 0.f);
    ScrollView->StopSpring();
    ScrollView->MoveBy(m_startY + std::clamp(way, 0.f, most) - StorageGrid->GetNode()->LocalPosition().y);
}

void Component_NGUI_EggStorage::LateUpdate() {
    ShowCells();
}

void Component_NGUI_EggStorage::ShowCells() {
    const int perRow = PerRow(), count = Storage().StorageData.EggsInStorage.Count();
    const Node& grid = *StorageGrid->GetNode();
    float height = float(count / perRow) * cellSize.y;
    if (StorageGrid->Size().y != height) {
        StorageGrid->SetSize({float(perRow) * cellSize.x, height});
        ScrollView->ContentChanged();
    }
    Bounds seen = grid.WorldMatrix().Inverse().Box(ScrollView->Panel()->WorldBox());
    int rows = AddRows(int(std::ceil((seen.max.y - seen.min.y) / cellSize.y)) + 1);
    int first = std::max(int(std::floor(-seen.max.y / cellSize.y)), 0);
    if (!std::exchange(m_isStale, false) && first == m_firstRow) return;
    m_firstRow = first;
    // ShowCounts() runs before an egg that was just let out has joined the board.
    SetText(EggNumOnHomeGrounds, std::to_string(EggStorageMgr::GetEggsCountOnGround()));
    for (int i = first * perRow; i < (first + rows) * perRow; ++i) {
        Component_EggStorageCell& cell = *m_cells[size_t(i % int(m_cells.size()))];
        Show(cell.GetNode(), i < count);
        if (i >= count) continue;
        cell.GetNode()->SetLocalPosition({(float(i % perRow) - float(perRow - 1) / 2) * cellSize.x,
                                          -(float(i / perRow) + 0.5f) * cellSize.y, 0});
        cell.ShowCell(i);
    }
}

/// Returns how many there are now.
int Component_NGUI_EggStorage::AddRows(int rows) {
    const int perRow = PerRow();
    while (int(m_cells.size()) < rows * perRow) {
        Ref<Node> cell = AddChild(StorageGrid->GetNode(), FindTemplate("EggStorage_Cell"));
        m_cells.push_back(cell->GetComponent<Component_EggStorageCell>());
        m_isStale = true;
    }
    return int(m_cells.size()) / perRow;
}
