#pragma once
#include <utility>

#include "engine/core/Callback.h"
#include "engine/core/List.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"
#include "server/client/ErrorMessage.h"
#include "server/client/Outcome.h"

namespace google::protobuf {
template <class K, class V>
class Map;
}

template <class K, class V>
class Map;

struct AutoSaveDataList_DTO;
struct BoolResultWithEventCurrency;
struct BuyTicketResult;
struct EventChargerOrder;
struct EventCurrency;
struct MPQueryResult;
struct MagicPoolAction;
struct PurchaseResult;
struct QuickEggOrder;
struct ReceiveMonthCard;
struct SaveData_DTO;
struct ShopOrder;
struct ShopPurchaseResult;
struct UploadCheckResult;
struct UserInfo;

/// The game's server, one method for each thing that it does for the game. Nothing is repeated, limited in
/// time or shown to the player here, unless a method says so: that is the caller's. Callers include the
/// header of the record that they get.
class Fen_Server : public Object {
public:
    /// The client, made when it is first asked for; throws when the package doesn't say where the server is.
    static Fen_Server& GetInstance();

    /// From now on requests take the other way to the server, if there is one.
    void SetCDNMode();
    void SetNormalMode();
    /// After `GameServer::Problem`: true once the server inside the game runs.
    bool TryToStart();
    /// For developers: nothing is reached any more.
    void SetUnreachable();
    std::string GetServerName() const { return m_isDev ? "fen_dev" : "fen_product"; }

    using Assets = google::protobuf::Map<std::string, int64_t>;
    /// An amount of an answer's map, 0 when it is missing. Servers write the names as "Sliver" or "SLIVER".
    static int64_t AssetValue(const Assets& assets, std::string name);
    static ServerBalances AssetsToCurrency(const Assets& assets);

    // Sign-in and session.

    /// Begins a session and asks for what the server knows of the player.
    Task<Outcome<UserInfo, ErrorMessage>> Login3rd(std::string token, std::string thirdPlatformID);
    /// The first step of it: the session's token, and why there is none.
    Task<Outcome<std::string>> LoginWithDeviceAsync(std::string thirdPlatformID, std::string loginToken);
    Task<Outcome<UserInfo, ErrorMessage>> GetUserInfo();
    /// Empty while the session lasts, or when nobody says that it doesn't. Its end is announced.
    Task<std::string> Test();
    /// For developers: asks for what the server always refuses, and answers why.
    Task<std::string> TestError();

    // Copies of the save, in slots. Slot 7 has the newest automatic one, slot 6 the one that moves to another
    // device.

    using Progress = Callback<void(float)>;  // 0 to 1
    Task<UploadCheckResult> CheckAutoSave();
    /// The numbers are those of `AutoSaveDataList_DTO`. Slot 6 is saved by hand, any other automatically.
    Task<bool> UploadSavedata(std::string save, List<int64_t> gamedata, List<int64_t> gamedataCap,
                              int slot = 0);
    /// Gives the path of the save, with which the other device asks for it.
    Task<Outcome<std::string>> UploadSaveDataTransform(std::string save, List<int64_t> gamedata,
                                                       List<int64_t> gamedataCap, Progress progress = {});
    Task<Outcome<List<AutoSaveDataList_DTO>, ErrorMessage>> FetchSavedata();
    Task<Outcome<SaveData_DTO>> DownloadSavedata(int slot, std::string path, Progress progress = {});
    // Each answers whether the server has heard it.
    Task<bool> SubmitDownload(int slot);
    Task<bool> SubmitDownloadTransform() { return SubmitDownload(6); }
    Task<bool> SubmitAutoDownload() { return SubmitDownload(7); }
    Task<bool> DeleteServerSaveData();

    // The magic pool.

    Task<std::optional<MPQueryResult>> QueryMagicPool();
    Task<MPQueryResult> BuyMPByAds();
    Task<MPQueryResult> ChargeMagicPoolBySilver();
    Task<MPQueryResult> UpgradeMagicPoolByGold();
    Task<MagicPoolAction> StartFeature(int featureID, int level);
    Task<bool> StopFeature();
    /// With the ticket of an earlier use that was never spent, or without.
    Task<MagicPoolAction> UseFeature(int featureID, std::string ticketId = {}, int param = 0);
    Task<bool> ConsumeUseFeatureTicket(std::string resultTicket);
    Task<MagicPoolAction> BuyQuickEgg(QuickEggOrder order);
    Task<MagicPoolAction> AddOrb2Machine(QuickEggOrder order);
    Task<MagicPoolAction> RefundAddMachineOrder(QuickEggOrder order);
    /// Settles the orders of which the game doesn't know what became.
    Task<MagicPoolAction> QueryUnCompleteEggOrder(List<std::string> eggOrders, List<std::string> addOrders,
                                                  List<std::string> makeOrders, List<std::string> mergeOrbs,
                                                  int64_t stamp);
    /// The eggs of a quick order are safe. False without an answer.
    Task<bool> CompleteQuickEggOrder(std::string orderId);

    // Egg storage and orb machine: the balances, or none when it failed. The player is told why.

    Task<std::optional<ServerBalances>> UnlockStorage();
    /// Also gives the storage's size in cells, -1 when it failed.
    Task<std::pair<int, std::optional<ServerBalances>>> UnlockCell(int index,
                                                                   std::optional<QuickEggOrder> order);
    /// Which of these orders for cells it has carried out.
    Task<std::optional<List<std::string>>> QueryUnlockOrders(List<std::string> orders, int64_t timeStamp);
    Task<std::optional<ServerBalances>> UnlockOrbMachine();
    /// The answer comes after `minTime` seconds at the earliest. Quiet: the player is told nothing.
    Task<std::optional<ServerBalances>> MakeOrbSingle(QuickEggOrder order, float minTime, bool quiet);
    Task<std::optional<ServerBalances>> MergeOrbs(QuickEggOrder order, float minTime);
    Task<std::optional<ServerBalances>> RefundMakeOrbOrder(QuickEggOrder order);
    static void ToastESError(std::string_view errorKey);

    /// Pays for the sorting of orbs.
    Task<Outcome<ServerBalances>> CLCostMachine(std::string flow_id);
    Task<Outcome<ServerBalances>> CLRecoveryFlow(List<std::string> flow_ids, int64_t time);

    /// Seconds left of the harvest pause; none when nobody knows.
    Task<std::optional<int>> AddForbiddenCountDownFromServer();
    Task<std::optional<int>> GetForbiddenCountDownFromServer();

    // Tickets that stand for a watched video.

    Task<BuyTicketResult> BuyAds();
    Task<bool> ConsumeTicket(std::string ticket);
    Task<Outcome<List<std::string>, ErrorMessage>> RetrieveTickets();

    // Purchases and shops.

    /// Has the server check the proof of a payment.
    Task<Outcome<PurchaseResult, ErrorMessage>> Purchase(std::string platformId, std::string token,
                                                         std::string productId);
    Task<bool> PurchaseDeliver(std::string orderId);
    Task<ReceiveMonthCard> BuyBonusShop(std::string saveID);
    /// The day's rewards of all cards.
    Task<ReceiveMonthCard> CmdReceiveMonthCard();
    /// The copper that the player gets for land that was bought; by the land's name.
    Task<int> ConfirmLandBonus(Map<std::string, bool> lands);
    Task<Outcome<ShopPurchaseResult, ErrorMessage>> PurchaseEventShopItem(ShopOrder order);
    Task<bool> CompleteEventShopOrder(std::string orderId, bool success);
    /// The orders that were never completed, by id.
    Task<std::optional<Map<std::string, ShopOrder>>> RevertEventShopOrder();

    // Points of live events.

    Task<Outcome<EventCurrency, ErrorMessage>> QueryEventCurrencyFromServer(std::string levelName,
                                                                            std::string eventId,
                                                                            int64_t timeStamp);
    /// A gain that is sent again under its id counts once.
    Task<Outcome<EventCurrency, ErrorMessage>> AddEventCurrency(int amount, std::string levelName,
                                                                std::string eventId, int64_t timeStamp,
                                                                std::string id);
    Task<Outcome<BoolResultWithEventCurrency, ErrorMessageWithCurrency>> EventChargerBuy(
        EventChargerOrder order);
    /// For developers: whether the game's own server has done it. Of a test server it opens the page that
    /// does.
    static Task<bool> ClearEventCurrency(std::string gameId, std::string levelName);

private:
    Fen_Server();
    Task<> CheckRRT();

    std::string m_newServerCDN;
    bool m_isDev;
};
