#pragma once
#include "engine/core/Bindings.h"
#include "engine/core/Event.h"
#include "engine/ui/UiTouchBox.h"

/// Something that is on or off. Only one toggle in a group is on at a time, unless code switches all off.
class UiToggle : public Component, public IUiTouchable {
public:
    bool IsChosen() const { return m_isOn; }
    /// Only reports changes, or nothing on request.
    void Set(bool on, bool tell = true);
    int Group() const { return m_group; }
    void SetGroup(int group) { m_group = group; }

    Event<bool> Changed;

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    /// A disabled toggle keeps its value, while clicks still reach other components on its node.
    void OnUiClick() override;
    static void Describe(Fields<UiToggle>& fields);

private:
    void Show();

    bool m_isOn = false;
    int m_group = 0;                // 0 is none
    Ref<Node> m_whenOn, m_whenOff;  // shown when it is on, and when it is off
    Bindings m_onChange;
};
