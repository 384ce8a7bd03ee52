#pragma once
#include <gtest/gtest.h>

#include "data/ExcelTextDatabase.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "localserver/LocalServer.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "server/client/RequestManager.h"
#include "server/client/UserInfo.h"
#include "tests/RunUntil.h"

template <class T>
T Wait(Task<T> task) {
    return Await(std::move(task));
}

inline std::string Credentials(const std::string& openId) {
    return R"({"plat":"local","token":"a b","openid":")" + openId + "\"}";
}

/// A small packed game, with the server's address and the prices.
struct SmallPackage {
    std::string shipped = Places::Package(), folder = Files::Join(Places::Data(), "package");

    explicit SmallPackage(const std::string& server = "", const std::string& other = "") {
        Files::MakeFolder(folder + "/config");
        Files::Write(folder + "/GlobalDefine.json",
                     R"({"hardVersionCode": 7, "enabled": true, "initalEventDuration": 100})");
        Files::Write(folder + "/config/FenServerCfg.json",
                     R"({"url": {"NewServer": ")" + server + R"(", "NewCDN": ")" + other + "\"}}");
        AddTable("_Data_MagicPool", {{"ID", "PoolLimit", "ChargeByAds", "ChargeBySilver", "UseGoldLeaves"},
                                     {"1", "7200", "1800", "5000", "X"},
                                     {"2", "14400", "1800", "5000", ""}});
        AddTable("_Data_MagicAction", {{"ID", "Levels"}, {"4", "1800,3600"}});
        AddTable("_Data_Gold_Shop", {{"Save ID", "Cost", "Type", "Currency", "Currency Number"},
                                     {"silver", "5", "1", "2", "7"}});
        AddTable("_Data_Event_Shop",
                 {{"Cindle ID", "Save ID", "Cost", "CostCurrencyType"}, {"E1", "e1", "30", "EventBonus"}});
        AddTable("_Data_SteamPoint",
                 {{"ID", "Steam", "EggPoint", "OrbPoint", "Cost"}, {"3", "700", "20", "80", "50"}});
        AddTable("_Data_Gold", {{"Cindle ID", "GooglePlayID", "Tag", "Copper", "Daily Silver"},
                                {"Gold_6", "store.gold6", "1", "100", ""},
                                {"MoonCard_A", "store.card", "0", "", "3"}});
        Places::SetPackage(folder);
    }
    ~SmallPackage() { Places::SetPackage(shipped); }

private:
    void AddTable(const std::string& name, const std::vector<std::vector<std::string>>& lines) {
        ExcelTable table{lines[0], {}};
        for (size_t line = 1; line < lines.size(); line++) table.rows.push_back({int(line), lines[line]});
        Files::Write(Files::Join(folder, name + ".bytes"), table.ToBytes());
    }
};

/// The game, signed in to its built-in server.
struct SignedIn : testing::Test {
    SmallPackage package;
    Fen_Server& client = Fen_Server::GetInstance();
    LocalServer& server = *GameServer::Inside();
    RequestManager& transport = RequestManager::Instance();
    UserInfo me = *Wait(client.Login3rd(Credentials("me"), "Halyard")).answer;

    /// Sets the answer to all requests under this route.
    void Answer(const std::string& route, int status, const std::string& body) {
        server.EndFaults();
        server.AddFault({.route = route, .status = status, .body = body});
    }
};
