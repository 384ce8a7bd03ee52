#include "ads/ServerTicketMgr.h"

#include "engine/core/Static.h"
#include "loot/Currencies.h"
#include "server/client/Fen_Server.h"
#include "server/client/ShopRecords.h"

namespace {
/// Shared by all managers: tickets held by one of them, and spent ones. The server's list
/// may still contain these.
struct Used {
    List<std::string> tickets;
};
}  // namespace

ServerTicketMgr::~ServerTicketMgr() {
    for (const std::string& ticket : m_taken) Static<Used>().tickets.Remove(ticket);
}

Task<> ServerTicketMgr::RetrieveTickets() {
    m_ticketsGroup.Clear();
    auto [tickets, error] = co_await Fen_Server::GetInstance().RetrieveTickets();
    if (tickets) GroupTicketsByType(*tickets);
}

void ServerTicketMgr::GroupTicketsByType(const List<std::string>& tickets) {
    for (const std::string& ticket : tickets) {
        size_t end = ticket.find('_');
        if (end != ticket.npos && end == ticket.rfind('_'))
            m_ticketsGroup.GetOrAdd(ticket.substr(0, end)).Add(ticket);
    }
}

std::string ServerTicketMgr::QueryTickets(std::string_view type) {
    List<std::string>* held = m_ticketsGroup.Find(type);
    while (held && !held->IsEmpty()) {
        std::string ticket = held->Last();
        held->RemoveAt(held->Count() - 1);
        if (Static<Used>().tickets.Contains(ticket)) continue;
        Static<Used>().tickets.Add(ticket);
        m_taken.Add(ticket);
        return ticket;
    }
    return "";
}

Task<std::string> ServerTicketMgr::BuyAds() {
    co_await RetrieveTickets();
    std::string held = QueryTickets("ads");
    if (!held.empty()) co_return held;

    BuyTicketResult bought = co_await Fen_Server::GetInstance().BuyAds();
    if (bought.Ticket.empty()) co_return "";
    if (bought.Copper >= 0) Currencies::SetCurrencyAmount(CurrencyID::Copper, bought.Copper);
    if (bought.Silver >= 0) Currencies::SetCurrencyAmount(CurrencyID::Sliver, bought.Silver);
    Static<Used>().tickets.Add(bought.Ticket);
    m_taken.Add(bought.Ticket);
    co_return bought.Ticket;
}

Task<bool> ServerTicketMgr::ConsumeTicket(std::string ticket) {
    bool isSpent = co_await Fen_Server::GetInstance().ConsumeTicket(ticket);
    if (isSpent) m_taken.Remove(ticket);  // so it stays among the used ones
    co_return isSpent;
}
