#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/List.h"
#include "engine/core/Static.h"

class DrawnObject;
class LootOrb;
enum class MatchStateID : int;

/// On every bubble: shows it as the player prefers, and hides it in the camp if the player wants to see none.
class LootController : public Component {
public:
    struct Statics {
        List<Ref<LootController>> _controllers;  // of all bubbles
        Event<bool> OnOrbToggled;                // the argument says whether they are hidden now
    };
    static Statics& S() { return SceneStatic<Statics>(); }

    void Start() override;
    void OnDestroy() override;

    // ---- The player's settings; each call toggles one ----
    static void OnShowNumberToggle();
    static void OnOrbTextChange();
    /// Fifty bubbles a frame.
    static void OnOrbColorChange();
    static void Toggle(bool hide);
    /// For when bubbles are hidden or shown: updates all of them, and the boat that represents hidden ones.
    static void ToggleOrbVisible();
    /// Tells the player whether bubbles are hidden now.
    static void OnToggle();
    /// Explains hiding, with a switch for it.
    static void ShowTogglePanel();
    /// For a tap on the boat.
    static void AskToShowOrbs();

private:
    void RefreshVisibility();
    void RefreshLabel();
    void OnState(MatchStateID) { RefreshVisibility(); }

    Ref<DrawnObject> _drawnObject;
    Ref<LootOrb> _orb;
};

/// While bubbles are hidden in the camp, a paper boat lies off the shore; tapping it brings them back.
struct HideOrbManager {
    static void OnEnterCamp();
    static void ShowShip(bool isShown);
};
