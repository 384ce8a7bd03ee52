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

/// The game's server, with one method for each thing that it does for the game. Unless a method says so,
/// nothing is repeated, limited in time or shown to the player here: that is up to the caller. Callers
/// include the header of the record that they get.
class Fen_Server : public Object {
public:
    /// The client, created on first use; throws if the package doesn't say where the server is.
    static Fen_Server& GetInstance();

    /// From now on requests take the other way to the server, if there is one.
    void SetCDNMode();
    void SetNormalMode();
    /// Tries again after `GameServer::Problem`: true once the server inside the game runs.
    bool TryToStart();
    /// For developers: from now on no server can be reached.
    void SetUnreachable();
    std::string GetServerName() const { return m_isDev ? "fen_dev" : "fen_product"; }

    using Assets = google::protobuf::Map<std::string, int64_t>;
    /// An amount from an answer's map, 0 if it is missing. Servers write the names as "Sliver" or "SLIVER".
    static int64_t AssetValue(const Assets& assets, std::string name);
    static ServerBalances AssetsToCurrency(const Assets& assets);

    // Sign-in and session.

    /// Begins a session and asks for everything that the server knows about the player.
    Task<Outcome<UserInfo, ErrorMessage>> Login3rd(std::string token, std::string thirdPlatformID);
    /// Its first step: returns the session's token, or why there is none.
    Task<Outcome<std::string>> LoginWithDeviceAsync(std::string thirdPlatformID, std::string loginToken);
    Task<Outcome<UserInfo, ErrorMessage>> GetUserInfo();
    /// Empty while the session lasts, or when the server can't be asked. The end of a session is announced.
    Task<std::string> Test();
    /// For developers: sends a request that the server always refuses, and returns the reason.
    Task<std::string> TestError();

    // Copies of the save, in slots. Slot 7 has the newest automatic copy, slot 6 the one that
    // moves to another device.

    using Progress = Callback<void(float)>;  // 0 to 1
    Task<UploadCheckResult> CheckAutoSave();
    /// The numbers are those of `AutoSaveDataList_DTO`. Slot 6 is saved by hand, any other automatically.
    Task<bool> UploadSavedata(std::string save, List<int64_t> gamedata, List<int64_t> gamedataCap,
                              int slot = 0);
    /// Returns the path of the save, which the other device uses to ask for it.
    Task<Outcome<std::string>> UploadSaveDataTransform(std::string save, List<int64_t> gamedata,
                                                       List<int64_t> gamedataCap, Progress progress = {});
    Task<Outcome<List<AutoSaveDataList_DTO>, ErrorMessage>> FetchSavedata();
    Task<Outcome<SaveData_DTO>> DownloadSavedata(int slot, std::string path, Progress progress = {});
    // Each returns whether the server has received it.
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
    /// Takes the ticket of an earlier use if that was never spent.
    Task<MagicPoolAction> UseFeature(int featureID, std::string ticketId = {}, int param = 0);
    Task<bool> ConsumeUseFeatureTicket(std::string resultTicket);
    Task<MagicPoolAction> BuyQuickEgg(QuickEggOrder order);
    Task<MagicPoolAction> AddOrb2Machine(QuickEggOrder order);
    Task<MagicPoolAction> RefundAddMachineOrder(QuickEggOrder order);
    /// Settles the orders whose outcome the game doesn't know.
    Task<MagicPoolAction> QueryUnCompleteEggOrder(List<std::string> eggOrders, List<std::string> addOrders,
                                                  List<std::string> makeOrders, List<std::string> mergeOrbs,
                                                  int64_t stamp);
    /// Tells the server that the eggs of a quick order are safe. False without an answer.
    Task<bool> CompleteQuickEggOrder(std::string orderId);

    // Egg storage and orb machine: each returns the balances, or none if it failed. The player is told why.

    Task<std::optional<ServerBalances>> UnlockStorage();
    /// Also returns the storage's size in cells, -1 if it failed.
    Task<std::pair<int, std::optional<ServerBalances>>> UnlockCell(int index,
                                                                   std::optional<QuickEggOrder> order);
    /// Which of these orders for cells the server has carried out.
    Task<std::optional<List<std::string>>> QueryUnlockOrders(List<std::string> orders, int64_t timeStamp);
    Task<std::optional<ServerBalances>> UnlockOrbMachine();
    /// The answer comes after `minTime` seconds at the earliest. Quiet: the player isn't told of failures.
    Task<std::optional<ServerBalances>> MakeOrbSingle(QuickEggOrder order, float minTime, bool quiet);
    Task<std::optional<ServerBalances>> MergeOrbs(QuickEggOrder order, float minTime);
    Task<std::optional<ServerBalances>> RefundMakeOrbOrder(QuickEggOrder order);
    static void ToastESError(std::string_view errorKey);

    /// Pays for the sorting of orbs.
    Task<Outcome<ServerBalances>> CLCostMachine(std::string flow_id);
    Task<Outcome<ServerBalances>> CLRecoveryFlow(List<std::string> flow_ids, int64_t time);

    /// Returns the seconds left of the harvest pause; none if unknown.
    Task<std::optional<int>> AddForbiddenCountDownFromServer();
    Task<std::optional<int>> GetForbiddenCountDownFromServer();

    // Tickets that replace watching a video.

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
    /// Returns the copper that the player gets for land that they bought; by the land's name.
    Task<int> ConfirmLandBonus(Map<std::string, bool> lands);
    Task<Outcome<ShopPurchaseResult, ErrorMessage>> PurchaseEventShopItem(ShopOrder order);
    Task<bool> CompleteEventShopOrder(std::string orderId, bool success);
    /// Returns the orders that were never completed, by id.
    Task<std::optional<Map<std::string, ShopOrder>>> RevertEventShopOrder();

    // Points of live events.

    Task<Outcome<EventCurrency, ErrorMessage>> QueryEventCurrencyFromServer(std::string levelName,
                                                                            std::string eventId,
                                                                            int64_t timeStamp);
    /// A gain that is sent again under the same id counts only once.
    Task<Outcome<EventCurrency, ErrorMessage>> AddEventCurrency(int amount, std::string levelName,
                                                                std::string eventId, int64_t timeStamp,
                                                                std::string id);
    Task<Outcome<BoolResultWithEventCurrency, ErrorMessageWithCurrency>> EventChargerBuy(
        EventChargerOrder order);
    /// For developers: whether the game's own server has cleared it. For a test server, this
    /// opens the page that does.
    static Task<bool> ClearEventCurrency(std::string gameId, std::string levelName);

private:
    Fen_Server();
    Task<> CheckRRT();

    std::string m_newServerCDN;
    bool m_isDev;
};
