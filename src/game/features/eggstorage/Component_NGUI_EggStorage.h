#pragma once
#include "features/eggstorage/EggStorageData.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiLabel;
class UiScrollView;
class UiSprite;
class UiWidget;

/// A cell of the list: its contents, or what unlocks it.
class Component_EggStorageCell : public Component {
public:
    void ShowCell(int index);
    void OnTap();
    static void Describe(Fields<Component_EggStorageCell>& fields);

private:
    using CellState = EggStorageData::CellState;

    int _index = -1;
    CellState _state = CellState::None;
    EggStorageData::Egg _eggDefinition;
    Ref<UiSprite> icon;
    List<Ref<Node>> UnlockIcon;  // by `EggStorageCellDef::UnlockType`
};

/// The egg storage, or before it is bought, its price. Of its many cells only the visible ones have a view.
class Component_NGUI_EggStorage : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void Start() override;
    void LateUpdate() override;
    void OnDisable() override;
    void Unlock();
    void Locate();
    void Arrange();
    void EnterStorage();
    void GoToMagicPool();
    void Scroll2Line(int line) { Scroll(float(line) * cellSize.y); }
    static void Describe(Fields<Component_NGUI_EggStorage>& fields);

private:
    void ShowPage();
    void ShowCounts();
    void OnMagicChanged();
    Task<> AskToUnlock();
    Task<> ScrollToChain(std::string chain);
    /// Distance from the start of the list.
    void Scroll(float way);
    void ShowCells();
    int AddRows(int rows);

    Ref<Node> LockedContainer, UnlockedContainer, IndexContainer;
    Ref<UiLabel> Point, StoragePoints, EggNumOnHomeGrounds, StorageCnts;
    Ref<UiScrollView> ScrollView;
    Ref<UiWidget> StorageGrid;  // as large as all cells together
    Vector2 cellSize{164, 164};

    std::vector<Ref<Component_EggStorageCell>> m_cells;  // whole rows, reused in turn
    int m_firstRow = -1;
    bool m_isStale = true, m_isIntroduced = false;
    float m_startY = 0;
};
