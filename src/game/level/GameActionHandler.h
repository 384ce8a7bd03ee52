#pragma once
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "engine/core/Static.h"

class DrawnObject;
enum class FogGroupID : int;

/// What happens on the board and counts for goals, live events and books. Also objectives of goals that
/// never occur as an action.
ENUM(GameActionTypeID, None, Create, Match, Match5Plus, Activate, DieFromTimeout, HealLandCell, HarvestFrom,
     DropDragonOn, HealDeadLandWithMatch, MatchOnDeadLand, KillZomblins, DestroyFromNoHP, HaveHealedLand,
     HealAllLand, Have, Score, DragonPower, PremiumLand, CloudDungeon, PremiumLand2, PremiumLand3,
     Match5Groups, MatchCombo, PremiumLand4, PremiumLand5, PremiumLand6, PremiumLand7, DragonPowerPlus,
     UnlockLevel, WorkFog, WorkFogSnail, Work)
ENUM(GameFogActionTypeID, Appear)

/// Which of the seven lands for sale a goal is for, from 1; 0 for any other goal.
constexpr int PremiumLandID(GameActionTypeID type) {
    using G = GameActionTypeID;
    constexpr G lands[] = {G::PremiumLand,  G::PremiumLand2, G::PremiumLand3, G::PremiumLand4,
                           G::PremiumLand5, G::PremiumLand6, G::PremiumLand7};
    for (int land = 0; land < 7; ++land)
        if (lands[land] == type) return land + 1;
    return 0;
}

/// The board reports here what happened. Listeners decide what it is worth; nothing is stored.
struct GameActionHandler {
    struct Statics {
        Event<GameActionTypeID, Ref<DrawnObject>, int> OnAction;          // includes a count
        Event<GameFogActionTypeID, FogGroupID, std::string> OnFogAction;  // with the map part that it adds
    };
    static Statics& S() { return Static<Statics>(); }

    /// A listener that fails doesn't affect the others.
    static void RegisterAction(GameActionTypeID id, Ref<DrawnObject> target, int actionCount) {
        S().OnAction.CallEach("GameActionHandler", id, target, actionCount);
    }
    static void RegisterFogAction(GameFogActionTypeID id, FogGroupID group, std::string additiveData) {
        S().OnFogAction.CallEach("GameActionHandler", id, group, std::move(additiveData));
    }
    static void Clear() { S().OnAction.Clear(); }
};
