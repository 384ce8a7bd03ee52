#pragma once
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

/// Gets a ticket that counts as watching a video, and spends it. Created for one video, and dropped
/// afterwards. A ticket is good for one reward: while a manager holds it, no other can get it.
class ServerTicketMgr : public Object {
public:
    ~ServerTicketMgr() override;

    /// A ticket that the player already has, or a new one; empty if neither is possible.
    Task<std::string> BuyAds();
    /// Tells the server that the reward was given. If that fails, the ticket can be used again.
    Task<bool> ConsumeTicket(std::string ticket);

    // The steps of it.

    Task<> RetrieveTickets();
    /// A ticket's text is "TYPE_ID".
    void GroupTicketsByType(const List<std::string>& tickets);
    /// Takes the newest of a type; empty when there is none.
    std::string QueryTickets(std::string_view type);

private:
    Map<std::string, List<std::string>> m_ticketsGroup;
    List<std::string> m_taken;
};
