#include "devtools/OptionsTour.h"

#include "account/AuthMgr.h"
#include "ads/VideoHelper.h"
#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/NativeDialog.h"
#include "engine/templates/SceneLoader.h"
#include "level/Level.h"
#include "popups/PopupManager.h"

namespace {
constexpr double k_effect = 0.4, k_patience = 30;  // seconds

struct Tour {
    std::string state = "idle";
};

/// Where the player is: the scene, and the current level.
struct Spot {
    std::string scene, level;

    static Spot Here() {
        const Shared<Level>& level = Game::S().CurrentLevel;
        return {Scenes::Active(), level ? level->ID : ""};
    }
    bool operator==(const Spot&) const = default;

    void Return() const {
        if (!level.empty()) return Game::LoadLevel(level);
        if (scene == "Scene_WorldMap") return Game::Request_LoadWorldMap();
        AuthMgr::Instance().Logout();
        Scenes::Load(scene);
    }
};

/// Changes a value and changes it back.
void Use(const DeveloperOption& option) {
    if (option.kind == OptionKind::Action) return option.run();
    std::string before = option.get();
    if (!option.set) return;
    for (const std::string& choice : option.choices) option.set(choice);
    if (option.kind == OptionKind::Toggle) option.set(before == "True" ? "False" : "True");
    option.set(before);
}

Task<> CloseAll() {
    if (Ref<VideoHelper> film = VideoHelper::Ins()) film->Close(false);
    while (!NativeDialog::Shown().empty()) {
        NativeDialog::Answer(false);
        co_await NextFrame();
    }
    PopupManager::HideLoadingPanel();
    PopupManager::SceneExitCleanup();
}

Task<> Go() {
    std::string& state = Static<Tour>().state;
    const Spot start = Spot::Here();
    const std::vector<DeveloperOption> options = DeveloperPanel::Options();
    for (const DeveloperOption& option : options) {
        if (option.endsPlay) continue;
        state = option.name;
        LogInfo("tour: " + option.category + " " + option.name);
        try {
            Use(option);
        } catch (const std::exception& error) {
            state += std::string(": ") + error.what();
            throw;
        }
        co_await DelayUnscaled(k_effect);
        co_await CloseAll();
        Time::SetScale(1);
        double since = Time::FrameClock();
        for (double asked = since - k_patience; Spot::Here() != start; co_await DelayUnscaled(k_effect)) {
            if (Time::FrameClock() - since > k_patience) co_return void(state += ": there is no way back");
            if (Time::FrameClock() - asked < k_patience / 3) continue;
            asked = Time::FrameClock();
            start.Return();
        }
    }
    state = "done";
}
}  // namespace

void OptionsTour::Start() {
    Go().Forget();
}
std::string OptionsTour::State() {
    return Static<Tour>().state;
}
