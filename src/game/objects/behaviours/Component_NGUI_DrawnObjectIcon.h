#pragma once
#include "data/TableNames.h"
#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "objects/merge/ObjectEnums.h"

class BoxCollider;
class DrawnObject;
class NGUIIconFix;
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
        bool useCollider;          // the object's frame for icons stands for its drawing, where it has one
        bool isFrameWide = false;  // such a frame is as wide as the widget, however tall it gets
        Ref<NGUIIconFix> fix;
    };
    virtual Place GetPlace() const;

private:
    void Fit();
    void ScaleParticles(float scale);

    float m_scale = 1;  // share of the widget that the object fills
    bool m_useObjHelperPoint = false;
    bool m_useObjUIColliderSize = false, m_alignUIColliderBottom = false;
    Ref<UiWidget> m_drawInFrontOf;  // its own widget, unless set
    Ref<DrawnObject> m_drawnObject;
    bool m_alignToBottom = true, m_started = false;
    float m_particleScale = 1;  // to which its particles were brought
};

/// On an object: the frame by which icons measure it, such as a dragon without its wings. Nobody touches it.
class Component_UIColliderBounds : public Component {
public:
    Ref<BoxCollider> UICollider;
    void Awake() override;
    static void Describe(Fields<Component_UIColliderBounds>& fields);
};

/// Corrects how an object stands in its widget.
class NGUIIconFix : public Component {
public:
    float FixScale = 1;
    float FixBottomDistance = 20, FixBottomDistancePad = 0;  // above the widget's foot; on a 4:3 screen
    static void Describe(Fields<NGUIIconFix>& fields);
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
