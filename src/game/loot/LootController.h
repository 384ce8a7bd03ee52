#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Static.h"

class DrawnObject;
class LootOrb;
enum class MatchStateID : int;

/// On every bubble: shows it as the player likes bubbles, and hides it in the camp if he wants to see none.
class LootController : public Component {
public:
    struct Statics {
        List<Ref<LootController>> _controllers;  // of all bubbles
        Event<bool> OnOrbToggled;                // whether they are hidden now
    };
    static Statics& S() { return SceneStatic<Statics>(); }

    void Start() override;
    void OnDestroy() override;

    // ---- The player's settings; each call turns one over ----
    static void OnShowNumberToggle();
    static void OnOrbTextChange();
    /// Fifty bubbles a frame.
    static void OnOrbColorChange();
    static void Toggle(bool hide);
    /// Bubbles were hidden or shown: all of them, and the boat that stands for hidden ones.
    static void ToggleOrbVisible();
    /// Says which.
    static void OnToggle();
    /// What hiding is, and its switch.
    static void ShowTogglePanel();
    /// The boat was tapped.
    static void AskToShowOrbs();

private:
    void RefreshVisibility();
    void RefreshLabel();
    void OnState(MatchStateID) { RefreshVisibility(); }

    Ref<DrawnObject> _drawnObject;
    Ref<LootOrb> _orb;
};

/// In the camp a paper boat lies off the shore while bubbles are hidden; a tap on it brings them back.
struct HideOrbManager {
    static void OnEnterCamp();
    static void ShowShip(bool isShown);
};
