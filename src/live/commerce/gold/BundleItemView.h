#pragma once
#include "commerce/IBundleService.h"
#include "engine/core/Component.h"
#include "engine/core/List.h"

class UiGrid;
class UiLabel;
class UiSprite;

/// A thing in a pack. Tapping it shows details.
class BundleItemView : public Component {
public:
    /// The first four that exist.
    static void ShowAll(const Ref<UiGrid>& grid, const std::vector<BundleItem>& items);

    void Event_Pressed();
    static void Describe(Fields<BundleItemView>& fields);

private:
    BundleItem m_item;
    Ref<UiSprite> m_icon;
    Ref<UiLabel> m_amount;
};
