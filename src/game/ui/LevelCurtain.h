#pragma once
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"

/// Covers a level until its board stands with all its pictures, then fades away. It comes back when the
/// player leaves, and shows how far the next scene is.
class LevelCurtain : public Component {
public:
    /// None in scenes without one.
    static Ref<LevelCurtain> Current();

    void Awake() override;
    void Update() override;
    static void Describe(Fields<LevelCurtain>& fields);

    void Close(const std::string& text);
    void Open() { m_isLeaving = false; }  // for a player who stays after all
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
