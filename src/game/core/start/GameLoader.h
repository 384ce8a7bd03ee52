#pragma once
#include "engine/core/Task.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "foundation/Singleton.h"
#include "foundation/Timer.h"

/// The screen between the login and play. It runs the data load and shows its progress, with short texts
/// about the game, and then opens the level that the player left last, or the world map.
class GameLoader : public Singleton<GameLoader> {
public:
    void Awake() override;
    void Start() override;
    void Update() override;
    static void Describe(Fields<GameLoader>& fields);

    /// 0 to 1.
    void SetLoadProgressTo(float progress);
    void SetLoadProgressTo(float progress, std::string_view append);  // a text beside the percentage
    void SetSceneLoadProgress(float progress);                        // only the bar
    /// Shows this instead of the texts about the game from now on.
    void SetLoadingTextOverride(std::string text);
    /// For developers: what is being read.
    void TryShowDebugLoadText(std::string_view descriptor);

    // Wide windows, and tablet-shaped ones.
    static bool UseAspect16x9();
    static bool UseAspect4x3() { return !UseAspect16x9(); }

    List<Ref<Node>> _enableAfterLoading;  // hidden until all data is read

private:
    Task<> LoadLevelOrWorld();
    Task<> WaitForEventOf(std::string levelId);
    void SetLoadingText(std::string_view text);

    Ref<UiProgressBar> m_loadProgressBar;
    Ref<UiLabel> m_label_loadProgress, m_loadingText, m_debugLoadText;
    std::string m_loadingTextOverride;
    Timer m_loadingTextTimer;
    bool loadToGame = false;
};
