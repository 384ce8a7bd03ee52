#pragma once
#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "shop/ShopRow.h"
#include "shop/ShopTab.h"

class ShopTicket;
class UiGrid;

/// A page of the shop: a list of tickets, created when first opened in a scene.
class ShopPage : public Component {
public:
    /// None if the screen doesn't have it.
    static Ref<ShopPage> Find(ShopButtonID tab);
    void Open();
    void Close() { GetNode()->SetActive(false); }
    /// Updates prices and states; rebuilds the list only when rows have come or gone.
    void Refresh();
    /// Loads pictures in advance, so that they are there when it opens.
    void AskForPictures() const;

    ShopButtonID Tab() const { return m_tab; }
    static void Describe(Fields<ShopPage>& fields);

    /// Registers its tab in the shop's frame.
    template <ShopButtonID tab, PageStatus (*count)()>
    static void AddTab() {
        ShopTab::Add({.id = tab,
                      .recount = [] { StatusOf(tab) = count(); },
                      .isActive = [] { return StatusOf(tab).IsActive; },
                      .count = [] { return StatusOf(tab).Count; },
                      .newCount = [] { return StatusOf(tab).ReadyToUnlockCount; },
                      .starsToOpen = [] { return StatusOf(tab).StarsToOpen; },
                      .show =
                          [] {
                              if (Ref<ShopPage> page = Find(tab)) page->Open();
                          },
                      .hide =
                          [] {
                              if (Ref<ShopPage> page = Find(tab)) page->Close();
                          }});
    }

protected:
    virtual std::vector<Ptr<const ShopRow>> Rows() const = 0;

private:
    struct Counted {
        Map<ShopButtonID, PageStatus> statuses;
    };
    static PageStatus& StatusOf(ShopButtonID tab) { return Static<Counted>().statuses.GetOrAdd(tab); }

    ShopButtonID m_tab{};
    CurrencyID m_spends = CurrencyID::NONE;  // the shop's button points here when that currency is full
    Ref<UiGrid> m_grid;
    Ref<Node> m_starsNote;  // shown while something here still needs stars
    std::string m_ticketTemplate;
    std::vector<Ptr<const ShopRow>> m_rows;  // in the displayed order
    List<Ref<ShopTicket>> m_tickets;
};
