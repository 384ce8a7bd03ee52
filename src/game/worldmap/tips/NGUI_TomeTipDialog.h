#pragma once
#include "engine/core/Ptr.h"
#include "foundation/Singleton.h"

class Component_NGUI_UITransition;
class FocalObjectView;
class TomeTip;
class UiLabel;

/// Somebody at the edge of the screen explains a tip, page by page, while nothing on the board moves.
/// Touching something else closes the last page, and the touch still has its effect. If it began too early
/// for the page to have been read, it has its effect too, but the tip stays, and the board moves on.
class NGUI_TomeTipDialog : public Singleton<NGUI_TomeTipDialog> {
public:
    void Open(Ptr<TomeTip> tip);
    /// Closes it without counting the tip as read.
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
    Ref<Component_NGUI_UITransition> m_transition;  // of the visible part; this component's node stays on
    Ref<FocalObjectView> m_speaker, m_focalObject;
    Ref<UiLabel> m_name, m_header, m_wideText, m_narrowText, m_pageCount;
    Ref<Node> m_next, m_done, m_previous, m_everywhere;
};
