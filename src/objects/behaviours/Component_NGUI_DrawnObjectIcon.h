#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "objects/merge/ObjectEnums.h"

class DrawnObject;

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

    /// Pictures may come after the widget.
    void Update() override;
    static void Describe(Fields<Component_NGUI_DrawnObjectIcon>& fields);

private:
    void Fit();

    float m_scale = 1;  // share of the widget that the object fills
    Ref<DrawnObject> m_drawnObject;
    bool m_alignToBottom = true, m_started = false;
};
