#pragma once
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"

/// Covers a level until its board is ready with all its pictures, then fades out. It returns when the player
/// leaves, and shows the next scene's progress.
class LevelCurtain : public Component {
public:
    /// None if the scene has none.
    static Ref<LevelCurtain> Current();

    void Awake() override;
    void Update() override;
    static void Describe(Fields<LevelCurtain>& fields);

    void Close(const std::string& text);
    void Open() { m_isLeaving = false; }  // for players who stay after all
    void SetText(const std::string& text);
    bool IsClosed() const { return m_alpha >= 1; }
    void SetProgress(float progress);  // 0 to 1

private:
    bool IsAllDrawn() const;
    void Fade(float change);

    Ref<UiLabel> m_text, m_percent;
    Ref<UiProgressBar> m_bar;
    bool m_isLeaving = false;
    float m_waited = 0, m_alpha = 1;
};
