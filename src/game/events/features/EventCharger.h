#pragma once
#include <string>

#include "events/features/SteamPunkData.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_PopupBtn;
class DrawnObject;
class UiLabel;

/// Asks whether to start a charger of the board.
class EventChargerDefinition : public ModalDialogDefinition {
public:
    /// Each but the first has a dialog of its own; nothing opens these yet.
    enum class Size { Any, Small, Medium, Steam };
    explicit EventChargerDefinition(Ref<DrawnObject> charger, Size size = Size::Any)
        : ModalDialogDefinition(size == Size::Any ? "ModalDialog_Charger"
                                                  : "ModalDialog_Charger " + std::to_string(int(size))),
          drawnObject(charger) {
        TransientPersist = true;  // the question comes on top of it
    }
    Ref<DrawnObject> drawnObject;
};

struct EventChargerMgr {
    static constexpr const char* k_hasSeen = "HasSeenCharger";  // the player knows what chargers are

    struct Result {
        bool answered = false;        // else it goes on waiting, and the player was told why
        bool alreadyCharged = false;  // before; nothing was paid now
    };
    /// Pays for a charger of the present event. The balances are then as the server says.
    static Task<Result> Charge(uint64_t guid, int route);
};

class Component_NGUI_EventCharger : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Start() override;
    /// The first time, it only explains what a charger is.
    void EventCharger();
    static void Describe(Fields<Component_NGUI_EventCharger>& fields);

private:
    /// Goes on without the view, which other popups cover.
    static Task<> Charge(Shared<EventChargerDefinition> dialog, SteamPointDefinition router);

    std::optional<SteamPointDefinition> m_router;  // none without a charger's feature
    Ref<UiLabel> Cost, SteamPoint, OrbPoint, EggPoint;
    Ref<UiLabel> m_ownedSteam, m_ownedOrbs, m_ownedEggs;
    Ref<Component_PopupBtn> m_tutorial;
};
