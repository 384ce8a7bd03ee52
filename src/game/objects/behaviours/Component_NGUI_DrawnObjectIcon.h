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

/// A widget that shows an object of the board, as large as fits.
class Component_NGUI_DrawnObjectIcon : public Component {
public:
    /// Takes ownership of the icon, and removes the previous one.
    void AttachDrawnObject(Ref<DrawnObject> icon, bool alignToBottom, RenderQueueModifierID queue);
    Ref<DrawnObject> DrawnObj() const { return m_drawnObject; }
    bool HasDrawnObject() const { return bool(m_drawnObject); }
    std::string PrefabNameOfDrawnObject() const;
    void CleanDrawn();
    void SetIconScale(float scale);
    /// Makes the object jump a little, as it does whenever the widget appears.
    void Punch();

    void OnEnable() override { Punch(); }
    /// Pictures may arrive after the widget.
    void Update() override;
    static void Describe(Fields<Component_NGUI_DrawnObjectIcon>& fields);

protected:
    /// Which end of the object is aligned with the widget's: that of its drawing, or its own mark
    /// (`DrawnObject::m_top`).
    struct Place {
        DrawnObjectAlign align;
        bool useHelperPoint;
        bool useCollider;          // measures the object by its frame for icons, if it has one
        bool isFrameWide = false;  // that frame gets the widget's width, however tall it becomes
        Ref<NGUIIconFix> fix;
    };
    virtual Place GetPlace() const;

private:
    void Fit();
    void ScaleParticles(float scale);

    float m_scale = 1;  // share of the widget that the object fills
    bool m_useObjHelperPoint = false;
    bool m_useObjUIColliderSize = false, m_alignUIColliderBottom = false;
    Ref<UiWidget> m_drawInFrontOf;  // in front of its own widget, unless set
    Ref<DrawnObject> m_drawnObject;
    bool m_alignToBottom = true, m_started = false;
    float m_particleScale = 1;  // the scale that its particles already have
};

/// On an object: the frame by which icons measure it, such as a dragon without its wings. Takes no touches.
class Component_UIColliderBounds : public Component {
public:
    Ref<BoxCollider> UICollider;
    void Awake() override;
    static void Describe(Fields<Component_UIColliderBounds>& fields);
};

/// Corrects an object's position in its widget.
class NGUIIconFix : public Component {
public:
    float FixScale = 1;
    float FixBottomDistance = 20, FixBottomDistancePad = 0;  // above the widget's lower edge; on a 4:3 screen
    static void Describe(Fields<NGUIIconFix>& fields);
};

/// The same, but the widget decides how the object is placed, whoever puts it there.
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
