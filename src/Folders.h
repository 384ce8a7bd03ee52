#pragma once
#include "ads/Register.h"
#include "assets/Register.h"
#include "board/Register.h"
#include "commerce/Register.h"
#include "core/Register.h"
#include "creatures/Register.h"
#include "devtools/Register.h"
#include "engine/Register.h"
#include "events/Register.h"
#include "features/Register.h"
#include "fx/Register.h"
#include "level/Register.h"
#include "login/Register.h"
#include "loot/Register.h"
#include "objects/Register.h"
#include "platform/Register.h"
#include "reports/Register.h"
#include "rewards/Register.h"
#include "save/cloud/Register.h"
#include "save/engine/Register.h"
#include "save/slots/Register.h"
#include "server/client/Register.h"
#include "services/Register.h"
#include "shop/Register.h"
#include "text/Register.h"
#include "ui/Register.h"
#include "worldmap/Register.h"

void AnswerLiveCalls();  // live/LiveCalls.cpp

/// Makes the components, hooks and loaders of all folders known. Called once, before anything else.
inline void RegisterFolders() {
    RegisterEngine();
    RegisterAssets();
    RegisterCore();
    RegisterBoard();
    RegisterObjects();
    RegisterLoot();
    RegisterCreatures();
    RegisterWorldMap();
    RegisterLevels();
    RegisterFx();
    RegisterText();
    RegisterGameUi();
    RegisterAccount();
    RegisterCloudSave();
    RegisterServerClient();
    RegisterRewards();
    RegisterSaveSlots();
    RegisterSaveEngine();
    RegisterServices();
    RegisterAds();
    RegisterReports();
    RegisterShop();
    AnswerLiveCalls();
    RegisterCommerce();
    RegisterEvents();
    RegisterFeatures();
    RegisterGamePlatform();
    RegisterDevtools();
}
