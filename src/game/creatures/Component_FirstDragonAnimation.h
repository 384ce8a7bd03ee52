#pragma once
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/core/Component.h"

class Animator;
class FocalObjectView;
class UiSprite;

/// Celebrates a camp's first dragon on the screen, with a tune as long as its clip, which ends it.
class Component_FirstDragonAnimation : public Component {
public:
    /// With the template of the hatchling. If one is already playing, it continues with its own completion.
    void Show(Callback<void()> completion, std::string_view prefabName);
    void OnAnimationOver();
    static void Describe(Fields<Component_FirstDragonAnimation>& fields);

private:
    Ref<Animator> animator;
    Ref<FocalObjectView> m_dragon;
    Ref<UiSprite> m_egg;
    Callback<void()> callback;
};
