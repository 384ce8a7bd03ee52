#pragma once
#include <functional>
#include <map>
#include <string>

#include "localserver/Database.h"
#include "localserver/Share.h"
#include "localserver/Tables.h"
#include "server/messages/eshop.pb.h"
#include "server/messages/player.pb.h"

namespace localserver {

/// Ends a request with an error status and a short code that the game knows.
struct Refusal {
    int status;
    std::string code;
};

/// One request of a signed-in player: the player's records, read before and written by `Save`.
class Call {
public:
    static constexpr int64_t k_longestPause = 48 * 3600;  // seconds, of the harvest

    Call(Database& database, const Tables& tables, int64_t now, const std::string& player);
    void Save();
    /// For what the server itself adds to the records: he must get in, however full they are.
    bool HasRoom() const { return m_info.size() + m_events.size() + 1000 < share::k_record; }

    Database& database;
    const Tables& tables;
    const int64_t now;
    const std::string player;  // the server's id
    pb::CLUserInfo info;
    pb::DBEventShop events;

    google::protobuf::Map<std::string, int64_t>& Assets() { return *info.mutable_player()->mutable_assets(); }
    void Give(pb::AssetName asset, int64_t amount);
    /// Refuses with the code when the player holds less.
    void Take(pb::AssetName asset, int64_t amount, const char* code);

    // The game writes an order down before it pays, and asks at its next start to take back those whose
    // effect it never saved. So a payment is remembered by the order's id.

    /// Takes the price once, however often the order arrives.
    void Pay(const std::string& order, pb::AssetName asset, int64_t price, const char* code);
    /// Whether the order is paid. Refuses one that was taken back, as it was late, and one for which there is
    /// no room.
    bool IsPaid(const std::string& order, const char* code);
    /// Paid, and not taken back.
    bool IsHeld(const std::string& order);
    /// `feature` is the magic feature that paid with its time, or 0.
    void Remember(const std::string& order, pb::AssetName asset, int feature, int64_t price);
    /// It won't be paid any more, nor taken back.
    void Close(const std::string& order);
    void TakeBack(const std::string& order);
    /// In his list of orders, or of purchases, for one of that name.
    bool HasRoomIn(const std::string& list, const std::string& name);

    pb::DBMagicPool& Pool() { return *info.mutable_magicpool(); }
    int FeatureTimeLeft();  // seconds
    int64_t PoolLimit();
    void AddEnergy(int64_t seconds);  // up to the limit
    void RaisePool();                 // to the next level, when there is one, and fills it
    void StopFeature();
    /// Seconds for which it is begun on a level, from 1 on; 0 when there is no such thing.
    int64_t DurationOf(int feature, int level);

private:
    std::string m_info, m_events;            // as they were read
    int m_entries = 0;                       // in their lists
    std::map<std::string, int64_t> m_lists;  // how long those were that were asked for
};

/// A balance as the game gets it: without the ids of its gains.
pb::ShopScoreInfo ForGame(pb::ShopScoreInfo score);

/// 128 random bits in hexadecimal digits.
std::string RandomText();

/// The records of a player that has just been made, ready for the database.
std::string NewPlayer(const Tables& tables, int64_t now, const std::string& player, const std::string& gameId,
                      const std::string& platform, const std::string& openId);

/// What each message is answered with, by path: "/api/pb.CLBonusBuy". Who sends JSON gets JSON.
class Calls {
public:
    Calls();  // knows all
    /// An answer with balances gets them all: the game reads a missing one as 0.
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

/// Waits for the player until his game has carried the command out.
void AddReward(Database& database, const std::string& player, const std::string& id,
               const std::string& message, const std::string& command, const std::string& argument);

/// What is sold for a while, as JSON. Anybody may ask.
std::string TimedBundles(int64_t now);

void AddPlayerCalls(Calls& calls);
void AddPoolCalls(Calls& calls);
void AddStorageCalls(Calls& calls);
void AddShopCalls(Calls& calls);
/// The payments whose delivery nobody has reported, as that shop's orders.
std::string OpenOrders(Database& database, const std::string& player);
void AddEventCalls(Calls& calls);

/// Deletes everything that the server has of a player, his session included: what his game still sends is
/// refused. Should he come back, he is a new player.
void ForgetPlayer(Database& database, const std::string& player);

/// As if the player had earned nothing in that level's events; what he was paid for isn't paid again.
void ClearPoints(Call& call, const std::string& level);

/// Whether the level's next event has begun since the one that started at `start`.
bool IsRunOver(const Call& call, const std::string& level, int64_t start);

}  // namespace localserver
