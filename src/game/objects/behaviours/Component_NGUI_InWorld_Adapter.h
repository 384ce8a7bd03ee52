#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Component.h"
#include "engine/core/Ptr.h"

class Component_ProgressMeter;
class DrawnObject;
class UiProgressBar;

/// On each reusable panel over the board. These are made once, then shown and hidden: one for all
/// owners, or one for each.
class Component_NGUI_InWorld_Adapter : public Component {
public:
    struct Options {
        /// Fills the panel when it appears, and then in each frame.
        Callback<void(Ref<UiProgressBar>, Ref<Node> panel, bool isFirst)> callback;
        Callback<void(Ref<Node> owner)> speedUp;
        bool single = true;
        bool alwaysShowSpeedUpBtn = false;
    };
    /// Shows the owner's panel, or hides it if it is already shown. For a tap, ask `TapSwitchesPanels` first.
    static Ref<Node> Toggle(const std::string& prefabName, Ref<Node> owner, const Options& options);
    /// Shows the only panel of that template over the owner.
    static Ref<Node> ShowSingle(const std::string& prefabName, Ref<Node> owner) {
        return ShowSingle(prefabName, owner, Options());
    }
    static Ref<Node> ShowSingle(const std::string& prefabName, Ref<Node> owner, const Options& options);
    /// Without a panel, hides the template's first one.
    static void Hide(const std::string& prefabName, Ref<Node> panel = {});

    float diffY = 0;  // the panel's height over its owner

    static void Describe(Fields<Component_NGUI_InWorld_Adapter>& fields);

private:
    struct Pool;
    struct ObjStruct;
    static ObjStruct& GetOrCreateObjStruct(const std::string& prefabName, bool single,
                                           const Callback<bool(const ObjStruct&)>& filter);
    static void ShowFor(ObjStruct& entry, Ref<Node> owner, const Options& options);
    void SetRoot(Ref<Node> owner);
    void Listen(bool isOn);
    void Release(Ref<DrawnObject>);
    void Refresh(Ref<DrawnObject>);

    float originDiffY = 0;
    Ref<Component_ProgressMeter> m_progressMeter;
    Ref<DrawnObject> crtDrawn;  // the board object that it belongs to
};

/// On an owner: how high above it panels hang.
class Component_NGUI_InWorld_Settings : public Component {
public:
    float offsetY = 0;
    static void Describe(Fields<Component_NGUI_InWorld_Settings>& fields);
};

/// On a panel: whether its owner has a mark at its top.
class Component_NGUI_InWorld_Diff_DrawnTop : public Component {
public:
    bool DiffTop = false;
};

/// Keeps a panel over an object, a little off its middle, while the object exists; and clear of the tags and
/// tabs at the screen's edges.
class Component_NGUI_InWorld_SyncDrawnObject : public Component {
public:
    /// The first button of the panel runs the action, if any.
    void SetDrawnObject(Ref<DrawnObject> object, Vector2 offset, const Callback<void()>& clicked = {});
    void LateUpdate() override;

private:
    Ref<DrawnObject> m_object;
    Vector2 m_offset;
};
