#include "rewards/RewardActions.h"

#include "account/AuthMgr.h"
#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "level/Level.h"
#include "loot/LootBundle.h"
#include "loot/LootOrb.h"
#include "objects/merge/DrawnObject.h"

void DeliverItems(List<RewardData> items) {
    if (!Board::Instance() || Game::S().IsChangingScenes)
        throw InvalidOperation("a reward needs an open board");
    auto loot = Make<LootBundle>();
    for (const RewardData& item : items) loot->AddLoot(item.id, item.num);
    Ref<DrawnObject> bubble = LootOrb::Create(*loot, CreateReason::ServerReward);
    bubble->SetRootPosition(Game::GetRewardPosition());
    Level::SwoopOrbIntoView(bubble);
    if (Ref<CameraManager> camera = CameraManager::Instance()) camera->SetFollowTarget(bubble, true);
}

RewardActions::RewardActions()
    : GiveItems(DeliverItems),
      LogoutAccount([] { AuthMgr::Instance().Logout(); }),
      MigrateFromSdCard([](Callback<void(int)> result) {
          AuthMgr::Instance().MigrateFromSdCard("fc_db", std::move(result));
      }) {}
