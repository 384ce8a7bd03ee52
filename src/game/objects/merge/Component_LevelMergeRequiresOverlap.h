#pragma once
#include "engine/core/Component.h"

/// The switch in a level's interface for whether things only merge when one is dropped onto another. Shown if
/// the player has chosen so in the settings.
class Component_LevelMergeRequiresOverlap : public Component {
public:
    Ref<Node> On, Off;

    void Start() override;
    void OnChanged();
    void OnToggleClick();
    static void Describe(Fields<Component_LevelMergeRequiresOverlap>& fields) {
        using C = Component_LevelMergeRequiresOverlap;
        fields.Add<&C::On>().Add<&C::Off>().Handler<&C::OnToggleClick>();
    }

private:
    void FollowOption(bool isOn);
};
