#pragma once
#include <vector>

#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class FocalObjectView;
class UiLabel;

/// The rarest treasures in the camp's shop, shown once to players with enough stars to unlock many.
class LegendaryItemsShowcase : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static constexpr const char* k_wasShown = "has_legendary_showcase_shown";

    static void CheckToShowLegendaryShowcase();

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<LegendaryItemsShowcase>& fields);

private:
    std::vector<Ref<FocalObjectView>> m_icons;
    std::vector<Ref<UiLabel>> m_names;
};
