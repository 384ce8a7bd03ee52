#pragma once
#include "engine/core/Component.h"

class Component_MonsterHome;
class UiButton;

/// Beside a home: one button wakes its sleepers, one sends all dragons to bed. Only the
/// focused home shows it.
class Component_DragonSleepControl : public Component {
public:
    static Ref<Component_DragonSleepControl> AttachTo(Ref<Component_MonsterHome> home);

    void Update() override;
    void OnWake();
    void OnForceSleeping();
    static void Describe(Fields<Component_DragonSleepControl>& fields);

private:
    Ref<Component_MonsterHome> _target;
    Ref<Node> Panel;
    Ref<UiButton> ButtonWake, ButtonForceSleeping;
};
