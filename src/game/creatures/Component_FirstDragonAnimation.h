#pragma once
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/core/Component.h"

class Animator;
class FocalObjectView;
class UiSprite;

/// Celebrates the first dragon of a camp on the screen, with a tune as long as its clip, which tells when it
/// is over.
class Component_FirstDragonAnimation : public Component {
public:
    /// With the template of who hatches. One that plays already goes on, and with it its own completion.
    void Show(Callback<void()> completion, std::string_view prefabName);
    void OnAnimationOver();
    static void Describe(Fields<Component_FirstDragonAnimation>& fields);

private:
    Ref<Animator> animator;
    Ref<FocalObjectView> m_dragon;
    Ref<UiSprite> m_egg;
    Callback<void()> callback;
};
