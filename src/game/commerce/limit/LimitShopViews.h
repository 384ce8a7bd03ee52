#pragma once
#include "engine/ui/UiLabel.h"

class Level;
enum class EnumLevelEvent : int;

/// Leads to the limited shop from the camp or an event's level, and counts its time down. It is there while
/// the shop is open.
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

/// How long the limited shop is open. The label's node is there only while it is.
class Component_LimitShopLabel : public Component {
public:
    void Start() override;
    static void Describe(Fields<Component_LimitShopLabel>& fields);

private:
    Ref<UiLabel> m_time;
};
