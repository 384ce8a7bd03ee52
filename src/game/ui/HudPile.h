#pragma once
#include "engine/core/Component.h"

class CloseBox;
class UiLabel;
class UiWidget;

/// Pages of one kind at the right edge. A single one is shown directly. Several are behind one tab with their
/// number, and tapping it lays them out below.
class HudPile : public Component {
public:
    void Toggle();
    /// Pages may come and go at any time.
    void Update() override;
    static void Describe(Fields<HudPile>& fields);

private:
    Ref<Node> m_pile, m_pages;
    Ref<UiWidget> m_frame;  // around the tab and the pages laid out
    Ref<UiLabel> m_number;
    Ref<CloseBox> m_backKey;  // closes it while they are laid out
    bool m_isOpen = false;
};
