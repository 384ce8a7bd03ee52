#pragma once
#include <functional>
#include <map>
#include <string>

#include "localserver/Database.h"
#include "localserver/Request.h"
#include "localserver/Share.h"
#include "localserver/Tables.h"
#include "server/messages/eshop.pb.h"
#include "server/messages/player.pb.h"

namespace localserver {

/// A request of a signed-in player, with the player's records: read at the start, written by `Save`.
class Call {
public:
    static constexpr int64_t k_longestPause = 48 * 3600;  // seconds, for the harvest

    Call(Database& database, const Tables& tables, int64_t now, const std::string& player);
    void Save();
    /// For entries that the server adds: players must be able to sign in, however full their records are.
    bool HasRoom() const { return m_info.size() + m_events.size() + 1000 < share::k_record; }

    Database& database;
    const Tables& tables;
    const int64_t now;
    const std::string player;  // the server's id
    pb::CLUserInfo info;
    pb::DBEventShop events;

    google::protobuf::Map<std::string, int64_t>& Assets() { return *info.mutable_player()->mutable_assets(); }
    void Give(pb::AssetName asset, int64_t amount);
    /// Refuses with the code if the player has less.
    void Take(pb::AssetName asset, int64_t amount, const char* code);

    // The game saves an order before it pays, and at its next start asks for refunds of orders whose effect
    // it never saved. So a payment is remembered by the order's id.

    /// Charges the price only once, however often the order arrives.
    void Pay(const std::string& order, pb::AssetName asset, int64_t price, const char* code);
    /// Whether the order is paid. Refuses an order that arrives after its refund, or for
    /// which there is no room.
    bool IsPaid(const std::string& order, const char* code);
    /// Whether it is paid and not refunded.
    bool IsHeld(const std::string& order);
    /// `feature` is the magic feature that paid with its time, or 0.
    void Remember(const std::string& order, pb::AssetName asset, int feature, int64_t price);
    /// From now on it can neither be paid nor refunded.
    void Close(const std::string& order);
    void TakeBack(const std::string& order);
    /// Whether the player's list of orders, or of purchases, has room for this one.
    bool HasRoomIn(const std::string& list, const std::string& name);

    pb::DBMagicPool& Pool() { return *info.mutable_magicpool(); }
    int FeatureTimeLeft();  // seconds
    int64_t PoolLimit();
    void AddEnergy(int64_t seconds);  // up to the limit
    void RaisePool();                 // raises it to the next level, if there is one, and fills it
    void StopFeature();
    /// Returns how many seconds it lasts at a level; levels above the highest count as that. 0 if there is no
    /// such feature, or if the level is below 1.
    int64_t DurationOf(int feature, int level);

private:
    std::string m_info, m_events;            // as read from the database
    int m_entries = 0;                       // in all of their lists
    std::map<std::string, int64_t> m_lists;  // the length of each list, once needed
};

/// A balance as the game gets it, without the ids of its gains.
pb::ShopScoreInfo ForGame(pb::ShopScoreInfo score);

/// Returns 128 random bits as hexadecimal digits.
std::string RandomText();

/// The records of a new player, ready for the database.
std::string NewPlayer(const Tables& tables, int64_t now, const std::string& player, const std::string& gameId,
                      const std::string& platform, const std::string& openId);

/// The answer to each message, by path: "/api/pb.CLBonusBuy". Requests in JSON are answered in JSON.
class Calls {
public:
    Calls();  // registers all calls
    /// An answer with balances always gets all of them, as the game reads a missing one as 0.
    template <class Request, class Answer>
    void Add(const char* route, Answer (*answer)(Call&, const Request&)) {
        m_answers[std::string(route) + Request::descriptor()->full_name()] =
            [answer](Call& call, const std::string& body, bool isJson) {
                Request request;
                Read(request, body, isJson);
                Answer result = answer(call, request);
                if constexpr (requires { result.mutable_assets(); }) *result.mutable_assets() = call.Assets();
                return Write(result, isJson);
            };
    }
    bool Knows(const std::string& path) const { return m_answers.count(path) != 0; }
    std::string Answer(const std::string& path, Call& call, const std::string& body, bool isJson) const {
        return m_answers.at(path)(call, body, isJson);
    }

private:
    static void Read(google::protobuf::Message& message, const std::string& body, bool isJson);
    static std::string Write(const google::protobuf::Message& message, bool isJson);

    std::map<std::string, std::function<std::string(Call&, const std::string& body, bool isJson)>> m_answers;
};

/// Keeps a reward until the player's game has run its command.
void AddReward(Database& database, const std::string& player, const std::string& id,
               const std::string& message, const std::string& command, const std::string& argument);

/// Temporary offers, as JSON. Anybody may ask.
std::string TimedBundles(int64_t now);

void AddPlayerCalls(Calls& calls);
void AddPoolCalls(Calls& calls);
void AddStorageCalls(Calls& calls);
void AddShopCalls(Calls& calls);
/// Payments whose delivery was never reported, in the format of the shop that lists them.
std::string OpenOrders(Database& database, const std::string& player);
void AddEventCalls(Calls& calls);

/// Deletes everything that the server has about a player, including the session, so later requests are
/// refused. If they come back, they are a new player.
void ForgetPlayer(Database& database, const std::string& player);

/// Clears the player's points in that level's events; what was already paid out isn't paid again.
void ClearPoints(Call& call, const std::string& level);

/// Whether the level's next event has begun since the one that started at `start`.
bool IsRunOver(const Call& call, const std::string& level, int64_t start);

}  // namespace localserver
