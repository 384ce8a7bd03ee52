#pragma once
#include "account/Register.h"
#include "assets/Register.h"
#include "board/Register.h"
#include "core/Register.h"
#include "engine/Register.h"
#include "fx/Register.h"
#include "level/Register.h"
#include "objects/Register.h"
#include "server/client/Register.h"
#include "text/Register.h"
#include "ui/Register.h"
#include "worldmap/Register.h"

/// Makes the components, hooks and loaders of all folders known. Called once, before anything else.
inline void RegisterFolders() {
    RegisterEngine();
    RegisterAssets();
    RegisterCore();
    RegisterBoard();
    RegisterObjects();
    RegisterWorldMap();
    RegisterLevels();
    RegisterFx();
    RegisterText();
    RegisterGameUi();
    RegisterAccount();
    RegisterServerClient();
}
