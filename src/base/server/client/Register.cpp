#include "server/client/Register.h"

#include "account/AuthMgr.h"
#include "data/ContentForms.h"
#include "engine/script/Console.h"
#include "engine/text/Numbers.h"
#include "localserver/LocalServer.h"
#include "server/client/FenServerCfg.h"
#include "server/client/GameServer.h"
#include "server/client/RequestManager.h"

namespace {
/// What goes wrong with the server inside the game: "server refuse /obj/ 500 E2", "server delay /sdk/ 2",
/// "server drop /", "server lose /api/", and "server works" after it; "server late 3" holds back all good
/// answers for three seconds of play, and "server elsewhere" signs the player in on another device. And
/// "server give STEAMS 600", of which the game hears with the next balances, and "server send Flower_3 2",
/// which waits for the player as the camp opens, like any other reward: "server reward COMMAND DATA".
void TroubleServer(const std::vector<std::string>& words) {
    LocalServer& server = *GameServer::Inside();
    const std::string& what = words.at(0);
    RequestManager& requests = RequestManager::Instance();
    if (what == "works") {
        requests.DelayTime = -1;
        return server.EndFaults();
    }
    if (what == "late") return void(requests.DelayTime = Parse<float>(words.at(1)));
    if (what == "give")
        return server.GiveAssets(AuthMgr::Instance().GetUserId(), words.at(1), Parse<int>(words.at(2)));
    if (what == "send") {
        std::string objects = "[{\"id\":\"" + words.at(1) + "\",\"num\":" + words.at(2) + "}]";
        return server.GiveReward(AuthMgr::Instance().GetUserId(), words.at(1), words.at(1), "Item", objects);
    }
    if (what == "reward") {
        const std::string &command = words.at(1), data = words.size() > 2 ? words[2] : "";
        return server.GiveReward(AuthMgr::Instance().GetUserId(), command + data, command, command, data);
    }
    if (what == "elsewhere") return server.EndSessions(AuthMgr::Instance().GetUserId());
    LocalServer::Fault fault{.route = words.at(1), .drop = what == "drop", .lose = what == "lose"};
    if (what == "delay") fault.delay = Parse<double>(words.at(2));
    if (what == "refuse") {
        fault.status = Parse<int>(words.at(2));
        fault.body = words.at(3);
    }
    server.AddFault(fault);
}
}  // namespace

void RegisterServerClient() {
    AddServerOptions();
    RegisterSettings<FenServerCfg>("config/FenServerCfg");
    Console::AddCommand("server", &TroubleServer);
}
