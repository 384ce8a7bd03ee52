#pragma once
#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "localserver/LocalServer.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "server/client/RequestManager.h"
#include "server/client/UserInfo.h"

/// Plays frames until the task ends.
template <class T>
T Wait(Task<T> task) {
    for (int i = 0; i < 100'000 && !task.IsDone(); ++i) RunFrame();
    return task.Result();
}

inline std::string Credentials(const std::string& openId) {
    return R"({"plat":"local","token":"a b","openid":")" + openId + "\"}";
}

/// The game, signed in at the server inside it.
struct SignedIn : testing::Test {
    Fen_Server& client = Fen_Server::GetInstance();
    LocalServer& server = *GameServer::Inside();
    RequestManager& transport = RequestManager::Instance();
    UserInfo me = *Wait(client.Login3rd(Credentials("me"), "Halyard")).answer;

    /// Whatever is asked under this route is answered like this.
    void Answer(const std::string& route, int status, const std::string& body) {
        server.EndFaults();
        server.AddFault({.route = route, .status = status, .body = body});
    }
};
