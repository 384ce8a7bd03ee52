#pragma once
#include "engine/ui/UiGrid.h"
#include "engine/ui/UiWidget.h"

class CloseBox;

/// The page behind the last tab at the right edge, with rarely used tools and their names. Its tab moves out
/// with it and pushes it back, as does a touch on the board. The page fits its contents.
class HudDrawer : public Component {
public:
    void Toggle();
    /// Tools may appear while it is open.
    void Update() override;
    static void Describe(Fields<HudDrawer>& fields);

private:
    void FitPage();
    void Slide();
    int CountTools() const;

    Ref<Node> m_slide;  // the tab and the page behind it
    Ref<UiWidget> m_page;
    Ref<UiGrid> m_tools;
    Ref<Node> m_whenIn, m_whenOut;  // signs on the tab
    Ref<CloseBox> m_backKey;        // closes it while it is out
    bool m_isOut = false;
    int m_count = 0;
};
