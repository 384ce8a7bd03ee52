#pragma once
#include "core/game/GameSettings.h"
#include "engine/core/Enum.h"
#include "engine/core/Shared.h"

class Level;

ENUM(GameStateID, GameLoad, LoadingLevel, LoadingWorldMap, LoadingFriendCamp, WorldMap, InLevel, InFriendCamp,
     Error)

/// Where the player is, and what the whole game asks about it.
class Game {
public:
    struct Statics {
        Statics();
        ~Statics();
        GameStateID GameState = GameStateID::GameLoad;
        bool IsChangingScenes = false;
        bool IsPlayingGame = false, InLoginMode = true;
        int NumModalsShowingOnWorldMap = 0;
        int NumAndroidBackButtonHandlersShowing = 0;
        Shared<Level> CurrentLevel;  // none on the world map
        bool IsDataLoaded = false;
    };
    static Statics& S();

    static bool IsLoaded() { return S().IsDataLoaded; }
    // None of these is true without a level.
    static bool InAHomeArea();  // the main camp and every other one
    static bool InAwayLevel();  // all else: levels, event maps, challenges
    static bool InLevelOrHome() { return bool(S().CurrentLevel); }
    static bool InHomeCampArea();  // the main camp
    static bool InAnEventArea();
    static bool InAChallengeArea();
    static bool InWorld() { return S().GameState == GameStateID::WorldMap; }
    static bool CanMakePurchase();
    /// The back key, or Escape, was released in this frame.
    static bool AndroidBackButtonOrESCPressed();
};
