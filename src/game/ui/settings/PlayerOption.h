#pragma once
#include <string>

#include "data/TableNames.h"
#include "engine/core/Component.h"

class UiToggle;

/// An option that the player can switch, identified by its name in templates.
struct PlayerOption {
    const char* name;
    bool (*get)();
    void (*set)(bool isOn);
    const char* event = nullptr;  // its name in the analytics
    bool isHeard = true;

    /// None for an unknown name; `Named` throws instead.
    static const PlayerOption* Find(const std::string& name);
    static const PlayerOption& Named(const std::string& name);
};

/// Makes a row's toggle switch an option. Also follows changes made elsewhere, for example by the
/// device, which may refuse.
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
