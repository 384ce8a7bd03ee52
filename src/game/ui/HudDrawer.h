#pragma once
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiWidget.h"

class CloseBox;

/// The page behind the last tab at the right edge: what is seldom used, each with its name. Its tab comes
/// along and pushes it back, as does a touch of the board. The page is as large as what is on it.
class HudDrawer : public Component {
public:
    void Toggle();
    /// A tool may come while it is open.
    void Update() override;
    static void Describe(Fields<HudDrawer>& fields);

private:
    void FitPage();
    void Slide();
    int CountTools() const;

    Ref<Node> m_slide;  // the tab with the page behind it
    Ref<UiWidget> m_page;
    Ref<UiGrid> m_tools;
    Ref<Node> m_whenIn, m_whenOut;  // signs on the tab
    Ref<CloseBox> m_backKey;        // presses the tab while it is out
    bool m_isOut = false;
    int m_count = 0;
};
