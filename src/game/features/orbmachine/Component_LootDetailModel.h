#pragma once
#include "engine/core/List.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_LootDetailItem;
class DrawnObject;
class UiGrid;
class UiLabel;
class UiToggle;

struct LootDetailDefinition : ModalDialogDefinition {
    explicit LootDetailDefinition(Ref<DrawnObject> orb)
        : ModalDialogDefinition("BubbleDisplay"), targetLoot(orb) {}
    Ref<DrawnObject> targetLoot;
};

/// Shows a bubble's contents. All or some of them can be released, or sorted for a price.
class Component_LootDetailModel : public Component_NGUI_ModalDialog_ThreeButton {
public:
    /// Tapping a bubble in the camp opens it, if the player wants that.
    static void Register();

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_LootDetailModel>& fields);

private:
    void ResetOrbs();
    void OnItem(Ref<Component_LootDetailItem> item);
    void OnStatus(bool canChoose);
    void OpenChosen();
    void OpenAll();
    void CrackAllBundles();
    void Open(const List<std::string>& names);
    void Sort() { SortOrb().Forget(); }
    Task<> SortOrb();

    Ref<DrawnObject> drawnObject;
    List<Ref<Component_LootDetailItem>> items;
    Ref<UiGrid> Grid;
    Ref<UiLabel> LootCnt, TipsForSingle, SortCost;
    Ref<UiToggle> StatusToggle;
    Ref<Node> SortButton, CrachAllBundlesButton, NormalContainer, ChosenContainer;
};
