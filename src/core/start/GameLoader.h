#pragma once
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "foundation/Singleton.h"
#include "foundation/Timer.h"

/// The screen between the login and play. It begins the data load and shows how far that is, with short texts
/// about the game, and then opens the level that the player left last, or the world map.
class GameLoader : public Singleton<GameLoader> {
public:
    void Awake() override;
    void Start() override;
    void Update() override;
    static void Describe(Fields<GameLoader>& fields);

    /// 0 to 1.
    void SetLoadProgressTo(float progress);
    /// What is being read, for developers.
    void TryShowDebugLoadText(std::string_view descriptor);

private:
    void LoadLevelOrWorld();

    Ref<UiProgressBar> m_loadProgressBar;
    Ref<UiLabel> m_label_loadProgress, m_loadingText, m_debugLoadText;
    Timer m_loadingTextTimer;
    bool loadToGame = false;
};
