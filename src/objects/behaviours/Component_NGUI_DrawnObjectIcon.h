#pragma once
#include "data/TableNames.h"
#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "objects/merge/ObjectEnums.h"

class DrawnObject;
class UiWidget;

ENUM(DrawnObjectAlign, Center, Bottom, Top)

/// A widget that shows an object of the board, as large as fits into it.
class Component_NGUI_DrawnObjectIcon : public Component {
public:
    /// Takes the icon over, and removes the one that it had.
    void AttachDrawnObject(Ref<DrawnObject> icon, bool alignToBottom, RenderQueueModifierID queue);
    Ref<DrawnObject> DrawnObj() const { return m_drawnObject; }
    bool HasDrawnObject() const { return bool(m_drawnObject); }
    std::string PrefabNameOfDrawnObject() const;
    void CleanDrawn();
    void SetIconScale(float scale);
    /// The object jumps a little, as it does whenever the widget appears.
    void Punch();

    void OnEnable() override { Punch(); }
    /// Pictures may come after the widget.
    void Update() override;
    static void Describe(Fields<Component_NGUI_DrawnObjectIcon>& fields);

protected:
    /// Which end of the object meets that of the widget: of its drawing, or its own mark
    /// (`DrawnObject::m_top`).
    struct Place {
        DrawnObjectAlign align;
        bool useHelperPoint;
    };
    virtual Place GetPlace() const;

private:
    void Fit();

    float m_scale = 1;  // share of the widget that the object fills
    bool m_useObjHelperPoint = false;
    Ref<UiWidget> m_drawInFrontOf;  // its own widget, unless set
    Ref<DrawnObject> m_drawnObject;
    bool m_alignToBottom = true, m_started = false;
};

/// The same where the widget says how the object stands in it, whoever puts it there.
class Component_NGUI_DrawnObjectIconNew : public Component_NGUI_DrawnObjectIcon {
protected:
    Place GetPlace() const override;
};
class DrawnObjectIconSetting : public Component {
public:
    DrawnObjectAlign Align = DrawnObjectAlign::Center;
    bool UseHelperPoint = false;
    static void Describe(Fields<DrawnObjectIconSetting>& fields);
};

/// Fills its widget with an object that the template names.
class Component_AutoInitDrawnObjectIcon : public Component {
public:
    void Awake() override;
    static void Describe(Fields<Component_AutoInitDrawnObjectIcon>& fields);

private:
    ObjectName PrefabName;
    bool AlignBottom = false, RemoveIconAnimTween = false;
};
