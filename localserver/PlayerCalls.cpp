#include <algorithm>
#include <nlohmann/json.hpp>

#include "localserver/Call.h"
#include "server/messages/pending.pb.h"

namespace localserver {
namespace {
constexpr int k_ticketPrice = 1;  // copper, for skipping a video
constexpr int64_t k_pause = 8 * 3600;
constexpr int64_t k_earlier = 8 * 3600;  // this much earlier than yesterday still counts as another day

/// Players who come back after a while find a reward in their camp: the one for the longest absence among
/// those that they haven't had yet. Playing every morning and evening counts as coming back daily, too.
void WelcomeBack(Call& call) {
    pb::DBPlayer& player = *call.info.mutable_player();
    int64_t last = (player.has_last_login() ? player.last_login() : player.created_at()).seconds();
    player.mutable_last_login()->set_seconds(call.now);
    if (!call.HasRoom()) return;
    // When the last day began on which the player played.
    int64_t& day = player.mutable_stamps()->insert({"WelcomeBack", last}).first->second;
    if (day > call.now + k_earlier) day = call.now;  // the clock was set back
    if (day + k_day - k_earlier > call.now) return;
    day = std::max(day + k_day, call.now);  // so that playing earlier each time doesn't gain a day
    int64_t daysAway = std::max<int64_t>((call.now - last + k_earlier) / k_day, 1);
    auto& counts = *player.mutable_counts();
    auto idOf = [](const Row& row) { return "WelcomeBack_" + row.Text("Reward"); };
    const Row* due = nullptr;
    for (const Row& row : call.tables.welcomeBack.Rows()) {
        bool isDue = row.Int("Days Away") <= daysAway && !counts.contains(idOf(row));
        if (isDue && (!due || row.Int("Days Away") > due->Int("Days Away"))) due = &row;
    }
    if (!due) return;
    counts[idOf(*due)] = 1;
    nlohmann::json items = {{{"id", due->Text("Object ID")}, {"num", due->Int("Amount")}}};
    AddReward(call.database, call.player, idOf(*due), due->Text("Message"), "Item", items.dump());
}

pb::CLUserInfo UserInfo(Call& call, const pb::CLUserInfo&) {
    WelcomeBack(call);
    pb::CLUserInfo answer = call.info;
    for (const pb::ShopScoreInfo& run : call.events.scores()) {
        // The next run starts with new sales limits.
        if (run.stamp() > call.now || run.stamp() + k_week <= call.now) continue;
        answer.mutable_player()->mutable_counts()->insert(run.itemcounts().begin(), run.itemcounts().end());
        answer.mutable_player()->mutable_stamps()->insert(run.itemstamps().begin(), run.itemstamps().end());
    }
    answer.set_autosavedata(
        call.database.Query("SELECT 1 FROM saves WHERE player = ? AND type = 0", call.player).Next());
    Rows server = call.database.Query("SELECT id FROM server");
    if (server.Next()) answer.set_server_id(server.Text(0));
    return answer;
}

pb::CLBuyAdvert BuyTicket(Call& call, const pb::CLBuyAdvert&) {
    call.Take(pb::COPPER, k_ticketPrice, "E2");
    pb::CLBuyAdvert answer;
    answer.set_ticket_id("ads_" + RandomText());
    call.info.mutable_player()->add_ticket(answer.ticket_id());
    return answer;
}

pb::CLRetrieveTickets Tickets(Call& call, const pb::CLRetrieveTickets&) {
    pb::CLRetrieveTickets answer;
    *answer.mutable_tickets() = call.info.player().ticket();
    return answer;
}

pb::CLDelTicket SpendTicket(Call& call, const pb::CLDelTicket& request) {
    auto& tickets = *call.info.mutable_player()->mutable_ticket();
    auto ticket = std::find(tickets.begin(), tickets.end(), request.ticket_id());
    pb::CLDelTicket answer;
    answer.set_result(ticket != tickets.end());
    if (answer.result()) tickets.erase(ticket);
    return answer;
}

int64_t PauseEnd(Call& call) {
    auto& custom = call.info.player().custom();
    auto end = custom.find(pb::CustomName_Name(pb::FORBID));
    return std::max(call.now, end == custom.end() ? 0 : end->second);
}

pb::CLGetForbidTime HarvestPause(Call& call, const pb::CLGetForbidTime&) {
    pb::CLGetForbidTime answer;
    answer.set_left(PauseEnd(call) - call.now);
    return answer;
}

pb::CLAddForbidTime PauseHarvest(Call& call, const pb::CLAddForbidTime&) {
    int64_t end = std::min(PauseEnd(call) + k_pause, call.now + Call::k_longestPause);
    (*call.info.mutable_player()->mutable_custom())[pb::CustomName_Name(pb::FORBID)] = end;
    pb::CLAddForbidTime answer;
    answer.set_left(end - call.now);
    return answer;
}

pb::Pong Answer(Call& call, const pb::Ping&) {
    pb::Pong answer;
    answer.set_time(call.now * 1000);
    return answer;
}

/// At each start, the game reports which lands the player has. Each brings copper only once.
pb::CLAddLandScore LandScore(Call& call, const pb::CLAddLandScore& request) {
    constexpr int k_copperForLand = 20;
    pb::CLAddLandScore answer;
    for (const auto& [land, isBought] : request.lands())
        if (isBought && call.info.mutable_player()->mutable_counts()->insert({land, 1}).second)
            answer.set_score(answer.score() + k_copperForLand);
    call.Give(pb::COPPER, answer.score());
    return answer;
}

pb::CLPendingCheck Rewards(Call& call, const pb::CLPendingCheck&) {
    pb::CLPendingCheck answer;
    Rows rows = call.database.Query(
        "SELECT id, message, command, argument FROM rewards WHERE player = ? ORDER BY rowid", call.player);
    while (rows.Next()) {
        pb::ServerReward& reward = *answer.add_list();
        reward.set_id(rows.Text(0));
        reward.set_msg(rows.Text(1));
        reward.set_cmd(rows.Text(2));
        reward.set_data(rows.Text(3));
    }
    return answer;
}

pb::CLPendingDone RewardDone(Call& call, const pb::CLPendingDone& request) {
    call.database.Run("DELETE FROM rewards WHERE player = ? AND id = ?", call.player, request.id());
    return {};
}
}  // namespace

void AddReward(Database& database, const std::string& player, const std::string& id,
               const std::string& message, const std::string& command, const std::string& argument) {
    database.Run("INSERT INTO rewards VALUES (?, ?, ?, ?, ?)", player, id, message, command, argument);
}

void AddPlayerCalls(Calls& calls) {
    calls.Add("/api/", Answer);
    calls.Add("/mvc/", UserInfo);
    calls.Add("/api/", BuyTicket);
    calls.Add("/api/", Tickets);
    calls.Add("/api/", SpendTicket);
    calls.Add("/api/", HarvestPause);
    calls.Add("/api/", PauseHarvest);
    calls.Add("/api/", LandScore);
    calls.Add("/api/", Rewards);
    calls.Add("/api/", RewardDone);
}

}  // namespace localserver
