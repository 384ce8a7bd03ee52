#pragma once
#include <string>

#include "events/features/SteamPunkData.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_PopupBtn;
class DrawnObject;
class UiLabel;

/// Asks whether to start a charger on the board.
class EventChargerDefinition : public ModalDialogDefinition {
public:
    /// All but the first have their own dialogs, which aren't used yet.
    enum class Size { Any, Small, Medium, Steam };
    explicit EventChargerDefinition(Ref<DrawnObject> charger, Size size = Size::Any)
        : ModalDialogDefinition(size == Size::Any ? "ModalDialog_Charger"
                                                  : "ModalDialog_Charger " + std::to_string(int(size))),
          drawnObject(charger) {
        TransientPersist = true;  // the question appears on top of it
    }
    Ref<DrawnObject> drawnObject;
};

struct EventChargerMgr {
    static constexpr const char* k_hasSeen = "HasSeenCharger";  // whether the player knows what chargers are

    struct Result {
        bool answered = false;        // if not, the charger stays on the board
        bool alreadyCharged = false;  // it was charged earlier, so nothing was paid now
    };
    /// Pays for a charger of the current event, and updates the balances from the server.
    static Task<Result> Charge(uint64_t guid, int route);
};

class Component_NGUI_EventCharger : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Start() override;
    /// The first time, it only explains chargers.
    void EventCharger();
    static void Describe(Fields<Component_NGUI_EventCharger>& fields);

private:
    /// Doesn't need the view, which other popups may cover.
    static Task<> Charge(Shared<EventChargerDefinition> dialog, SteamPointDefinition router);

    std::optional<SteamPointDefinition> m_router;  // none if the event has no chargers
    Ref<UiLabel> Cost, SteamPoint, OrbPoint, EggPoint;
    Ref<UiLabel> m_ownedSteam, m_ownedOrbs, m_ownedEggs;
    Ref<Component_PopupBtn> m_tutorial;
};
