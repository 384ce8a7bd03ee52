#pragma once
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Fields.h"

class DrawnObject;

// Aids that developers add to templates and scenes.

/// Taps its object in every frame while it is on.
class DebugAutoTapper : public Component {
public:
    bool On = false;

    void Start() override;
    void Update() override;
    static void Describe(Fields<DebugAutoTapper>& fields) { fields.Add<&DebugAutoTapper::On>(); }

private:
    Ref<DrawnObject> m_drawnObject;
};

/// When its node starts, removes components from it, and then itself.
class EditorComponentDisabler : public Component {
public:
    std::vector<std::string> m_componentsToDisable;  // by their types

    void Start() override;
    static void Describe(Fields<EditorComponentDisabler>& fields) {
        fields.Add<&EditorComponentDisabler::m_componentsToDisable>();
    }
};

/// Used to choose the profile under test; its screen now closes at once.
class UIDebugChooseProfile : public Component {
public:
    void Awake() override;
};

// Only for an editor. In the game they do nothing.

class KeyObjectDebugTool : public Component {
public:
    List<Ref<Node>> keyObjects;
    static void Describe(Fields<KeyObjectDebugTool>& fields) {
        fields.Add<&KeyObjectDebugTool::keyObjects>();
    }
};

class MapLevelEditorHelper : public Component {};
