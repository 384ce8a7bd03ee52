#pragma once
#include <string>
#include <vector>

#include "engine/core/List.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"
#include "foundation/Singleton.h"
#include "save/records/TakeHomeRecords.h"

class Component_NGUI_UITransition;
class DrawnObject;
class FocalObjectView;
class MatchObjectDefinition;
class Ticket;
class UiGrid;
class UiLabel;
class UiSprite;

/// Something that the player can take home from a won level.
struct BringHomeOffer {
    Ptr<MatchObjectDefinition> kind;
    Ref<DrawnObject> object;  // the object on the board; none for a reward
    bool isFree = false;
    int count = 1;

    /// In gems.
    int Cost() const;
};

/// A ticket for one of them.
class Component_NGUI_BringHomeMenuItem : public Component {
public:
    void SetInfo(const BringHomeOffer& offer, bool isForErrand);
    const BringHomeOffer& Offer() const { return m_offer; }
    bool IsSelected() const { return m_selected; }
    /// Whether it is ticked.
    bool IsHad() const { return m_selected || m_victoryChestCollected; }
    void Event_Pressed();
    static void Describe(Fields<Component_NGUI_BringHomeMenuItem>& fields);

private:
    bool TrySelectThisItem();
    void Deselect();
    void ShowState();
    void ShowRarity();
    void CollectVictoryChest();

    BringHomeOffer m_offer;
    bool m_selected = false, m_victoryChestCollected = false;
    Ref<Ticket> m_button;
    Ref<UiSprite> m_drawnMainIcon;
    Ref<UiLabel> m_labelName, m_labelDesc, m_labelCost, m_labelFree;
    Ref<UiLabel> m_rarityLabel;
    List<Ref<Node>> m_starDecorations;
    Ref<Node> m_cost, m_iconCheckMark, m_zoziNeeds, m_goalNeeds, m_lucky, m_rays;
};

/// What the player takes home from a won level. Some of it is free, the rest costs gems, which are paid with
/// each choice. Choices wait for the camp from that moment on, even if the game is closed.
class Component_NGUI_BringHomeMenu : public Singleton<Component_NGUI_BringHomeMenu> {
public:
    /// False if there is nothing to choose from, or no screen for it.
    static bool TryShow();
    /// The choice is made, and the level goes on.
    void DoneWithBringHomeMenuClicked();

    void Update() override;
    static void Describe(Fields<Component_NGUI_BringHomeMenu>& fields);

private:
    friend class Component_NGUI_BringHomeMenuItem;
    void SelectionChanged();
    void UpdateCount();
    void TrackSelectedPurchases() const;
    /// Lets a picture of the chest fly from its ticket to the button of the chest room.
    Task<> FlyToChestRoom(Ref<UiSprite> chest);

    Ref<Component_NGUI_UITransition> BringHomeMenu_Container;
    Ref<UiGrid> BringHomeMenu_Grid;
    Ref<UiSprite> m_flight;
    Ref<UiLabel> BringHomeMenu_SelectedObjectCount, m_doneLabel, m_title;
    List<Ref<Component_NGUI_BringHomeMenuItem>> NGUI_MenuItems;
    SaveData_BringHome m_chosen;  // what this menu has sent to the camp
    bool m_isOpen = false;
};
