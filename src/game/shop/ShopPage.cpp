#include "shop/ShopPage.h"

#include <algorithm>

#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiIntent.h"
#include "objects/PrefabDB.h"
#include "shop/ShopTicket.h"
#include "shop/UberShop.h"
#include "ui/InLevel_UIEventHandler.h"

void ShopPage::Describe(Fields<ShopPage>& fields) {
    fields.Require("Grid", &ShopPage::m_grid);
    fields.Add("Tab", &ShopPage::m_tab).Add("Ticket", &ShopPage::m_ticketTemplate);
    fields.Add("Spends", &ShopPage::m_spends).Add("StarsNote", &ShopPage::m_starsNote);
}

Ref<ShopPage> ShopPage::Find(ShopButtonID tab) {
    if (!Component_NGUI_UberShop::Exists()) return nullptr;
    for (const Ref<ShopPage>& page :
         Component_NGUI_UberShop::Instance()->GetComponentsInChildren<ShopPage>(true))
        if (page->m_tab == tab) return page;
    return nullptr;
}

void ShopPage::Open() {
    GetNode()->SetActive(true);
    if (m_spends != CurrencyID::NONE) InLevel_UIEventHandler::HideSpendBanner(m_spends);
    Refresh();
}

void ShopPage::AskForPictures() const {
    for (const Ptr<const ShopRow>& row : Rows()) PrefabDB::GetSpriteFromSpriteReference(row->PrefabName);
}

void ShopPage::Refresh() {
    std::vector<Ptr<const ShopRow>> rows = Rows();
    // Locked rows come last, the nearest to unlocking first.
    std::ranges::stable_sort(rows, {}, [](const Ptr<const ShopRow>& row) {
        return std::pair(row->Locked(), row->Locked() ? row->StarsToUnlock : row->order);
    });
    Show(m_starsNote, std::ranges::any_of(rows, [](const auto& row) { return !row->Unlocked(); }));
    if (rows == m_rows) {
        for (const Ref<ShopTicket>& ticket : m_tickets) ticket->UpdateInfo();
        return;
    }
    m_rows = rows;
    auto fill = [](ShopTicket& ticket, const Ptr<const ShopRow>& row) {
        // Players who keep buying must not get the next thing when this one has sold out.
        if (ticket.Row() && ticket.Row() != row) UiIntent::RenewUnasked(*ticket.GetNode(), 0);
        ticket.SetInfo(row);
    };
    m_tickets = FillRows<ShopTicket>(m_grid, m_ticketTemplate, rows, fill);
}
