#pragma once
#include <vector>

#include "engine/core/Component.h"

class UiToggle;

/// Shows one of several pages: the one whose toggle is on.
class Component_PageController : public Component {
public:
    void Awake() override;
    /// Does nothing for a page that doesn't exist.
    void SetPage(int index);
    int CurrentPage = 0;  // given; nothing in the game reads it

    static void Describe(Fields<Component_PageController>& fields);

private:
    std::vector<Ref<Node>> m_pages;
    std::vector<Ref<UiToggle>> m_toggles;  // in the same order
};
