#pragma once
#include "core/services/ServiceLocator.h"
#include "foundation/TimerService.h"
#include "localserver/Database.h"
#include "save/store/PersistencyService.h"
#include "server/client/Fen_Server.h"
#include "server/client/RequestManager.h"
#include "tests/KilledProcess.h"
#include "tests/localserver/ServerProcess.h"
#include "tests/save/PlayedGame.h"

/// The whole game and a server of its own, in one folder. A disabled test plays it in a process that is
/// killed again and again, and each time checks what the last kill left behind.
struct KilledGame {
    static constexpr const char* k_player = R"({"plat":"local","token":"a","openid":"me"})";

    // ---- For the one that plays ----

    /// All that a player needs to sign in.
    static Fen_Server& Begin() {
        Places::SetData(KilledProcess::Folder() + "/player");
        Places::SetPackage("build/package");
        StartStore();
        ServiceLocator& services = ServiceLocator::Instance();
        services.BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        services.BootService(ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        Fen_Server& server = Fen_Server::GetInstance();
        RequestManager::Instance().Host = getenv("HALLOWFEN_KILL_SERVER");
        return server;
    }
    /// Once what was found is right. From the first one on it may be killed.
    static void PlayFrame() {
        static std::ofstream notes(KilledProcess::Folder() + "/notes", std::ios::app);
        RunFrame();
        notes << "frame\n" << std::flush;
    }

    // ---- For the test ----

    static std::string Folder() { return Files::Join(Places::Data(), "killed"); }
    /// Lets the test play, for so many frames at the most. Answers how often it was killed.
    static int PlayAndKill(const std::string& test, int frames, bool killsServerToo = false) {
        int kills = KilledProcess::Count(30);
        Files::MakeFolder(Folder() + "/player");
        ServerProcess server(Folder() + "/server", "build/package");
        setenv("HALLOWFEN_KILL_SERVER", server.Start().c_str(), true);
        std::mt19937 random{unsigned(kills)};
        auto endServer = [&] {
            if (!killsServerToo) return;
            if (random() % 3 == 0) server.Kill();  // the game notices
            if (random() % 2) std::this_thread::sleep_for(std::chrono::microseconds(random() % 50'000));
        };
        for (int i = 0; i <= kills && !testing::Test::HasFatalFailure(); ++i) {
            SCOPED_TRACE(i);
            bool isLast = i == kills;  // it only checks
            KilledProcess::PlayAndKill(test, Folder(), "notes", random, isLast ? 1 : frames, endServer);
            if (!killsServerToo) continue;
            server.Kill();
            server.Start();
        }
        return kills;
    }

    // ---- For both ----

    /// What the server has written down.
    static localserver::Database Book(const std::string& folder) {
        return localserver::Database(folder + "/server/server.db");
    }
};
