#pragma once
#include "engine/core/Ptr.h"
#include "foundation/Singleton.h"

class Component_NGUI_UITransition;
class FocalObjectView;
class TomeTip;
class UiLabel;

/// Somebody stands at the edge of the screen and tells a tip, page by page. Nothing on the board moves
/// meanwhile. Who touches something else has read the last page, and his touch does what it is meant to. One
/// that began before he can have read it does so, too, but the tip stays, and the board moves on.
class NGUI_TomeTipDialog : public Singleton<NGUI_TomeTipDialog> {
public:
    void Open(Ptr<TomeTip> tip);
    /// The tip counts as unread.
    void Close();
    bool IsShowing() const { return bool(m_currentTomeTip); }
    std::string ShownTip() const;
    static bool IsAnyShowing() { return Exists() && Instance()->IsShowing(); }

    void Tapped();
    void PreviousTapped();

    void Awake() override;
    void Update() override;
    void OnDestroy() override { Close(); }
    static void Describe(Fields<NGUI_TomeTipDialog>& fields);

private:
    void SetData();
    void StopLevel(bool on);

    Ptr<TomeTip> m_currentTomeTip;
    Ref<Component_NGUI_UITransition> m_transition;  // of what is shown; this component's own node stays
    Ref<FocalObjectView> m_speaker, m_focalObject;
    Ref<UiLabel> m_name, m_header, m_wideText, m_narrowText, m_pageCount;
    Ref<Node> m_next, m_done, m_previous, m_everywhere;
};
