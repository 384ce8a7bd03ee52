#pragma once
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"
#include "engine/core/Task.h"
#include "objects/merge/RarityName.h"
#include "text/IFollowsLanguage.h"

class DrawnObject;
class Ticket;
class UiButton;
class UiLabel;
class UiSprite;
struct ShopRow;

/// The ticket of something that the camp sells. The bought thing and its payment are in the same save.
class ShopTicket : public Component, public IFollowsLanguage {
public:
    void SetInfo(Ptr<const ShopRow> row);
    /// Updates its price and whether it can be bought.
    virtual void UpdateInfo();
    void Event_Pressed();
    void ShowLanguage() override {
        if (m_row) SetInfo(m_row);
    }
    Ptr<const ShopRow> Row() const { return m_row; }
    static void Describe(Fields<ShopTicket>& fields);

protected:
    virtual const char* StoreType() const = 0;  // for the analytics
    /// Brings it to the board. If that fails, tells the player why and returns none.
    virtual Ref<DrawnObject> Deliver() = 0;
    virtual std::string TextForBought() const = 0;
    virtual const char* CheerForUnlocked() const { return "SFX_LevelComplete_1"; }
    /// Otherwise it is in the dragon book.
    bool IsInShop() const;

private:
    void Unlock();
    Task<> Buy();
    bool TryPay(int cost);

    Ptr<const ShopRow> m_row;
    int CurrentCost = 0;
    bool _purchaseInProgress = false;
    Ref<UiButton> m_button;
    Ref<Ticket> m_ticket;  // none for goods on another kind of card
    Ref<UiSprite> m_drawnShopItemIcon, m_drawnCurrencyIcon;
    Ref<UiLabel> m_itemName, m_itemLevel, m_itemDesc, m_cost, m_unlockText;
    RarityName m_name;
    Ref<Node> m_price, m_rays;
};
