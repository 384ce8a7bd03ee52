#pragma once
#include <string>

#include "engine/core/Component.h"

class UiToggle;

/// Something that the player switches on and off, by the name that templates give it.
struct PlayerOption {
    const char* name;
    bool (*get)();
    void (*set)(bool isOn);
    const char* event = nullptr;  // as the analytics know it
    bool isHeard = true;

    /// Throws for an unknown one.
    static const PlayerOption& Named(const std::string& name);
};

/// Makes the toggle of a row switch an option. It follows what others do with that, such as the device, which
/// may refuse.
class PlayerOptionSwitch : public Component {
public:
    void OnEnable() override { Show(); }
    void Update() override { Show(); }
    void Toggled(bool isOn);
    static void Describe(Fields<PlayerOptionSwitch>& fields);

private:
    void Show();

    std::string m_option;
    Ref<UiToggle> m_toggle;
};
