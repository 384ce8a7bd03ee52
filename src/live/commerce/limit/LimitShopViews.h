#pragma once
#include "engine/ui/UiLabel.h"

class Level;
enum class EnumLevelEvent : int;

/// Opens the limited shop from the camp or an event level, and shows the time left. Only visible
/// while the shop is open.
class Component_LimitShopButton : public Component {
public:
    void Awake() override;
    void Pressed();
    static void Describe(Fields<Component_LimitShopButton>& fields);

private:
    void OnLevelEvent(Ref<Level> level, EnumLevelEvent event);

    Ref<UiLabel> m_time;
    bool m_isWatching = false;
};

/// Shows how long the limited shop stays open. The label's node is only active then.
class Component_LimitShopLabel : public Component {
public:
    void Start() override;
    static void Describe(Fields<Component_LimitShopLabel>& fields);

private:
    Ref<UiLabel> m_time;
};
