#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Component.h"
#include "engine/core/Shared.h"

class LootBundle;
class UiSprite;
class UiToggle;

/// A thing in a bubble, or a whole bubble represented by its best thing.
class Component_LootDetailItem : public Component {
public:
    Callback<void(Ref<Component_LootDetailItem>)> onClick;

    void SetLootBundle(const Shared<LootBundle>& bundle);
    void ShowPrefab(const std::string& prefabName);
    const std::string& PrefabName() const { return prefabName; }
    /// Whether it can be selected among others.
    void UpdateStatus(bool canBeChosen);
    bool IsChosen() const;
    void Choose(bool isChosen);
    /// Explains the thing in a popup.
    void ShowInfoForBonusItem() const;
    static void Describe(Fields<Component_LootDetailItem>& fields);

private:
    void OnTap() { onClick(this); }

    Ref<UiSprite> m_picture;
    Ref<UiToggle> m_toggle;
    std::string prefabName;
    Ref<LootBundle> m_bundle;
};
