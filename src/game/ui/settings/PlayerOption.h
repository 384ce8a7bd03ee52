#pragma once
#include <string>

#include "data/TableNames.h"
#include "engine/core/Component.h"

class UiToggle;

/// Something that the player switches on and off, by the name that templates give it.
struct PlayerOption {
    const char* name;
    bool (*get)();
    void (*set)(bool isOn);
    const char* event = nullptr;  // as the analytics know it
    bool isHeard = true;

    /// None for an unknown one, which `Named` throws for.
    static const PlayerOption* Find(const std::string& name);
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

    OptionName m_option;
    Ref<UiToggle> m_toggle;
};
