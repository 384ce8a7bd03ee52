#pragma once
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Fields.h"

class DrawnObject;

// What developers put on templates and into scenes to try something.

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

/// Once chose the profile under test; its screen goes as soon as it comes.
class UIDebugChooseProfile : public Component {
public:
    void Awake() override;
};

// What an editor would use. In the game they do nothing.

class KeyObjectDebugTool : public Component {
public:
    List<Ref<Node>> keyObjects;
    static void Describe(Fields<KeyObjectDebugTool>& fields) {
        fields.Add<&KeyObjectDebugTool::keyObjects>();
    }
};

class MapLevelEditorHelper : public Component {};
