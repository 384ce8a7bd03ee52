#pragma once
#include "core/services/ServiceLocator.h"
#include "foundation/TimerService.h"
#include "localserver/Database.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "save/store/PersistencyService.h"
#include "server/client/Fen_Server.h"
#include "server/client/RequestManager.h"
#include "shop/PurchaseHistoryManager.h"
#include "tests/KilledProcess.h"
#include "tests/PressPlay.h"
#include "tests/base/save/PlayedGame.h"
#include "tests/localserver/ServerProcess.h"

/// The whole game and its own server, in one folder. A disabled test plays it in a process that is killed
/// again and again, and each time checks what the last kill left behind.
struct KilledGame {
    static constexpr const char* k_player = R"({"plat":"local","token":"a","openid":"me"})";

    // ---- For the one that plays ----

    /// Everything that a player needs to sign in.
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
    /// The game as a player starts it, with its built-in server, in the camp that the last kill left.
    static void EnterCamp() {
        Places::SetData(KilledProcess::Folder() + "/player");
        bool isIn = PressPlay();
        if (Game::InWorld()) Game::LoadLevel("Level_Home");
        if (!isIn || !RunUntil([] { return Game::S().GameState == GameStateID::InLevel; }))
            KilledProcess::Fail("the camp doesn't open");
    }
    /// The things of one kind, as the next save will contain them.
    static List<Ref<DrawnObject>> OnBoard(const char* kind) {
        List<Ref<DrawnObject>> things;
        const auto* all = DrawnObject::Here().DrawnObjectLists.TryGetValue(MatchObjectDefinition::Find(kind));
        if (all)
            for (const Ref<DrawnObject>& thing : *all)
                if (thing && thing->ShouldSave()) things.Add(thing);
        return things;
    }
    /// The test counts what the player does; the number is saved together with the results.
    static int& Count(const std::string& deeds) {
        return PurchaseHistoryManager::S().PurchaseHistory.GetOrAdd(deeds);
    }
    static void Expect(const std::string& what, int expected, int found) {
        if (expected != found)
            KilledProcess::Fail(what + ": " + std::to_string(expected) + " expected, " +
                                std::to_string(found) + " found");
    }
    /// It would also block the board.
    static void ClosePopup() {
        auto popup = PopupManager::GetCurrentTransition();
        if (popup && popup->IsShowing()) popup->Hide();
    }
    /// Call this when the state found is right, or something was done: the process may be killed then.
    static void Did() { std::ofstream(KilledProcess::Folder() + "/notes", std::ios::app) << "did\n"; }
    /// Plays a frame once the state found is right. After any of these frames the process may be killed.
    static void PlayFrame() {
        static std::ofstream notes(KilledProcess::Folder() + "/notes", std::ios::app);
        RunFrame();
        notes << "frame\n" << std::flush;
    }

    // ---- For the test ----

    static std::string Folder() { return Files::Join(Places::Data(), "killed"); }
    /// Lets the test play until it has done up to nine things, or the given number, and kills it during the
    /// next one. The first is that everything was right.
    static void KillAfterDeeds(const std::string& test, int most = 10) {
        int kills = KilledProcess::Count(30);
        Files::MakeFolder(Folder());
        std::mt19937 random{unsigned(kills)};
        for (int i = 0; i <= kills && !testing::Test::HasFatalFailure(); ++i) {
            SCOPED_TRACE(i);
            KilledProcess::PlayAndKill(test, Folder(), "notes", random, i < kills ? most : 1);
        }
    }
    /// Lets the test play, for at most the given number of frames. Returns how often it was killed.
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
            bool isLast = i == kills;  // only for checking
            KilledProcess::PlayAndKill(test, Folder(), "notes", random, isLast ? 1 : frames, endServer);
            if (!killsServerToo) continue;
            server.Kill();
            server.Start();
        }
        return kills;
    }

    // ---- For both ----

    /// The server's records.
    static localserver::Database Book(const std::string& folder) {
        return localserver::Database(folder + "/server/server.db");
    }
};
