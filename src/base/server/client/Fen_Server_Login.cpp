#include <algorithm>
#include <cctype>

#include "core/events/GameEventMgr.h"
#include "server/client/ApiManager.h"
#include "server/client/CLPlayerApi.h"
#include "server/client/Fen_Server.h"
#include "server/client/UserInfo.h"

namespace {
ErrorMessage LoginError(const std::string& error) {
    return error == "timeout" ? ErrorMessage::TimeoutError() : ErrorMessage{error};
}

template <class V>
Map<std::string, V> MapOf(const google::protobuf::Map<std::string, V>& entries) {
    Map<std::string, V> map;
    for (const auto& [key, value] : entries) map.Add(key, value);
    return map;
}

UserInfo InfoOf(const pb::CLUserInfo& snapshot) {
    const pb::DBPlayer& player = snapshot.player();
    UserInfo info;
    info.Guid = info.Passwd = player.user_id();
    info.ServerId = snapshot.server_id();
    info.GameID = !player.game_id().empty() ? player.game_id()
                  : !player.index().empty() ? player.index()
                                            : player.user_id();
    info.PlatformInfo = MapOf(player.platform());
    info.LastLoginPlatform = player.last_platform();
    info.ForbiddenHarvestStamp = Fen_Server::AssetValue(player.custom(), "Forbid");
    info.Currencys = Fen_Server::AssetsToCurrency(player.assets());
    info.EggStorage = {.Unlock = snapshot.eggstorage().unlocked(),
                       .Size = snapshot.eggstorage().size(),
                       .OrbMachineUnlock = snapshot.eggstorage().machine_unlocked()};
    for (const pb::MonthCardInfo& card : snapshot.monthcard().list())
        info.MonthCardList.Add(
            {.id = card.id(),
             .create_time = card.bgn_time().seconds(),
             .end_time = card.end_time().seconds(),
             .collected = List<std::string>({card.collected().begin(), card.collected().end()})});
    info.ShopStatus = {.time = MapOf(player.stamps()), .count = MapOf(player.counts())};
    info.AutoSaveData = snapshot.autosavedata();
    info.MagicPool = MagicPool::Of(snapshot.magicpool(), 0);
    return info;
}

/// The id names a folder on this device, and it comes from the server.
bool IsGameId(std::string_view id) {
    auto isSafe = [](unsigned char sign) { return std::isalnum(sign) || sign == '_' || sign == '-'; };
    return !id.empty() && id.size() <= 64 && std::ranges::all_of(id, isSafe);
}
}  // namespace

Task<Outcome<UserInfo, ErrorMessage>> Fen_Server::Login3rd(std::string token, std::string thirdPlatformID) {
    auto [session, error] = co_await LoginWithDeviceAsync(thirdPlatformID, token);
    if (error && !error->empty()) co_return {.error = LoginError(*error)};
    co_return co_await GetUserInfo();
}

Task<Outcome<std::string>> Fen_Server::LoginWithDeviceAsync(std::string thirdPlatformID,
                                                            std::string loginToken) {
    RequestManager& transport = RequestManager::Instance();
    auto outcome = co_await transport.PlatformLogin(thirdPlatformID, loginToken);
    transport.Token = outcome.answer.value_or("");
    co_return outcome;
}

Task<Outcome<UserInfo, ErrorMessage>> Fen_Server::GetUserInfo() {
    auto [snapshot, error] = co_await ApiManager::GetApi<CLPlayerApi>().UserInfo();
    if (error) co_return {.error = LoginError(*error)};
    UserInfo info = InfoOf(*snapshot);
    if (!IsGameId(info.GameID)) co_return {.error = LoginError("E_GAMEID")};
    co_return {.answer = std::move(info)};
}

Task<std::string> Fen_Server::Test() {
    RequestManager& transport = RequestManager::Instance();
    std::string tested = transport.Token;
    auto [renewed, error] = co_await ApiManager::GetApi<CLPlayerApi>().Test();
    // If the game has left that session in the meantime, its end doesn't matter.
    if (transport.Token != tested) co_return "";
    if (error && !error->empty()) GameEventMgr::Instance().DispatchEvent(EVENT_ID::SESSION_TIMEOUT);
    if (renewed && RequestManager::IsToken(*renewed)) transport.Token = *renewed;
    co_return error.value_or("");
}
Task<std::string> Fen_Server::TestError() {
    auto [answer, error] = co_await RequestManager::Instance().SendHttpGetRequest("/mvc/error");
    co_return error ? *error : *answer;
}
