#pragma once
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"

/// Gets a ticket that stands for watching a video, and has it spent. Made for one video, and dropped after
/// it. A ticket is good for one reward: while a manager has it, no other gets it.
class ServerTicketMgr : public Object {
public:
    ~ServerTicketMgr() override;

    /// A ticket that the player holds, else one that is bought; empty when there is none to be had.
    Task<std::string> BuyAds();
    /// Tells the server that the reward was given. When it doesn't hear of it, the ticket can be had again.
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
