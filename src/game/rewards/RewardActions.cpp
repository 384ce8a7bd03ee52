#include "rewards/RewardActions.h"

#include "account/AuthMgr.h"
#include "board/camera/CameraManager.h"
#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "loot/LootBundle.h"
#include "loot/LootOrb.h"
#include "objects/merge/DrawnObject.h"

void DeliverItems(List<RewardData> items) {
    Ref<Board> board = Board::Instance();
    if (!board || Game::S().IsChangingScenes) throw InvalidOperation("a reward needs an open board");
    auto loot = Make<LootBundle>();
    for (const RewardData& item : items) loot->AddLoot(item.id, item.num);
    Ref<DrawnObject> bubble = LootOrb::Create(*loot, CreateReason::ServerReward);
    Vector2 start = Game::GetRewardPosition();
    if (MetaCell middle = board->GetClosestMetaCellToScreenCenter()) {
        Globals::SwoopDropToMetaCell(bubble, middle, start);
    } else {
        bubble->SetRootPosition(start);
        Globals::SwoopDropToFreeMetaCell(bubble);
    }
    if (Ref<CameraManager> camera = CameraManager::Instance()) camera->SetFollowTarget(bubble, true);
}

RewardActions::RewardActions()
    : GiveItems(DeliverItems),
      LogoutAccount([] { AuthMgr::Instance().Logout(); }),
      MigrateFromSdCard([](Callback<void(int)> result) {
          AuthMgr::Instance().MigrateFromSdCard("fc_db", std::move(result));
      }) {}
