#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Component.h"

class Animator;

/// Celebrates the first dragon of a camp on the screen, with a tune as long as its clip, which tells when it
/// is over.
class Component_FirstDragonAnimation : public Component {
public:
    /// One that plays already goes on, and with it its own completion.
    void Show(Callback<void()> completion);
    void OnAnimationOver();
    static void Describe(Fields<Component_FirstDragonAnimation>& fields);

private:
    Ref<Animator> animator;
    Callback<void()> callback;
};
