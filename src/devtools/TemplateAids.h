#pragma once
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Fields.h"

class DrawnObject;

// What developers put on templates to try something.

/// Taps its thing in every frame while it is on.
class DebugAutoTapper : public Component {
public:
    bool On = false;

    void Start() override;
    void Update() override;
    static void Describe(Fields<DebugAutoTapper>& fields) { fields.Add<&DebugAutoTapper::On>(); }

private:
    Ref<DrawnObject> m_drawnObject;
};

/// Takes components from its node as that starts, and goes.
class EditorComponentDisabler : public Component {
public:
    std::vector<std::string> m_componentsToDisable;  // by their types

    void Start() override;
    static void Describe(Fields<EditorComponentDisabler>& fields) {
        fields.Add<&EditorComponentDisabler::m_componentsToDisable>();
    }
};
