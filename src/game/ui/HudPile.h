#pragma once
#include "engine/core/Component.h"

class CloseBox;
class UiLabel;
class UiWidget;

/// Pages of one kind at the right edge. A single one hangs there by itself. Several lie behind one tab with
/// their number, and a tap on it lays them out below it.
class HudPile : public Component {
public:
    void Toggle();
    /// A page may come and go at any time.
    void Update() override;
    static void Describe(Fields<HudPile>& fields);

private:
    Ref<Node> m_pile, m_pages;
    Ref<UiWidget> m_frame;  // behind the tab and what it has laid out
    Ref<UiLabel> m_number;
    Ref<CloseBox> m_backKey;  // presses the tab while they are laid out
    bool m_isOpen = false;
};
