#pragma once
#include "engine/core/Component.h"
#include "engine/core/List.h"
#include "engine/core/Task.h"
#include "events/live/ZoEventManager.h"

class Component_NGUI_AutoCenterChild;
class UiGrid;
class UiLabel;
class UiPicture;
class UiToggle;

/// Leads to one event, while that is announced or running.
class EventButton : public Component {
public:
    Ref<UiToggle> Indicator;  // its dot, if there are several

    void SetEventName(const std::string& levelId);
    /// Shows the event's state, or hides the button.
    void UpdateState();
    void OnButtonClick();
    static void Describe(Fields<EventButton>& fields);

private:
    void SetActive(bool isVisible);

    Ref<UiLabel> Label;
    Ref<Node> Rays;  // while it runs
    Ref<UiPicture> EventIcon;
    std::string eventName;
};

/// The buttons of all events, which take turns in one place.
class EventButtonContainer : public Component {
public:
    void OnEnable() override;
    void Start() override;
    void OnDestroy() override;
    static void Describe(Fields<EventButtonContainer>& fields);

private:
    Task<> Refresh();
    Task<> UpdateButtons(EventFetchStatus status);
    void OnEventButtonVisibleChanged(Ref<EventButton>);
    void OnCenter(int page);

    Ref<Node> Place;  // around all of them; hidden if there are none
    Ref<UiGrid> ButtonGrid, IndicatorGrid;
    Ref<Component_NGUI_AutoCenterChild> AutoCenterChild;
    List<Ref<EventButton>> eventButtons;
};
