#pragma once
#include "engine/core/Component.h"
#include "engine/core/Observable.h"
#include "engine/core/Task.h"

class UiCenterOnChild;
class UiScrollView;

/// Pages that take turns in a scroll view, except while the player scrolls.
class Component_NGUI_AutoCenterChild : public Component {
public:
    Observable<int> LastIndex = -1;  // the page in the middle
    /// Continues from that page.
    void SetLastIndex(int lastIndex);

    void Start() override;
    static void Describe(Fields<Component_NGUI_AutoCenterChild>& fields);

private:
    Task<> TakeTurns();
    void GoOnFromLastTime();
    void MoveOn();
    void OnCentered(Ref<Node> page);

    Ref<UiCenterOnChild> CenterOnChild;  // its children are the pages
    Ref<UiScrollView> m_scrollView;
    int DelayTime = 60;   // seconds per page
    std::string SaveKey;  // for storing the last page; empty to not store it
    int _tick = 0;
    bool _first = true;
};
