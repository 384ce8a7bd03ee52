#include "board/camera/CameraManager.h"
#include "commerce/purchases/ProductDeliverManager.h"
#include "core/game/Game.h"
#include "core/game/TableValues.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "events/live/ZoEventManager.h"
#include "fx/FloatingText.h"
#include "loot/LootOrb.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/engine/SaveLoad.h"
#include "server/client/RewardData.h"
#include "text/ScriptLocalization.h"
#include "ui/GuiManager.h"
#include "ui/ToastMgr.h"

using Deliver = ProductDeliverManager;

namespace {
constexpr const char* k_particles = "ParticleRoot_ShopBuyImpact";

Ref<DrawnObject> DropOrb(const List<std::string>& names, CreateReason reason) {
    Ref<DrawnObject> orb = LootOrb::Create(names, reason);
    orb->SetRootPosition(GuiManager::GetScreenCenterInWorldSpace());
    Globals::SwoopDropToFreeMetaCell(orb);
    orb->AttachParticles(k_particles, -0.2f);
    return orb;
}

Ref<DrawnObject> DropSingly(const List<std::string>& names, CreateReason reason) {
    Ref<DrawnObject> last;
    for (const std::string& name : names) {
        last = DrawnObject::CreateInFreeCell(
            name, {.particlesPrefab = k_particles, .shakeCameraVerticalImpact = true, .reason = reason});
        if (last)
            FloatingText::CreateInfoText("+" + MatchObjectDefinition::Find(name)->Name() + "!",
                                         InfoTextColorID::Green, last, TextAppearLocationID::Right);
    }
    return last;
}
}  // namespace

void Deliver::DropBonusItemsFromPack(const std::vector<BundleItem>& items, CreateReason reason, Place place,
                                     bool inOrb) {
    List<std::string> names;
    List<RewardData> rewards;
    for (const BundleItem& item : items) {
        if (!MatchObjectDefinition::Find(item.BundleItemID)) {
            LogError("a product has an unknown thing: " + item.BundleItemID);  // the rest arrives
            continue;
        }
        rewards.Add({item.BundleItemID, item.Amount});
        for (int i = 0; i < item.Amount; ++i) names.Add(item.BundleItemID);
    }
    if (names.IsEmpty()) return;
    // A board that the player leaves may be saved already.
    bool isThere = place == Place::Home ? Game::InHomeCampArea() : Game::InAnEventArea();
    if (isThere && !Game::S().IsChangingScenes) {
        bool isOrb = inOrb && names.Count() > TableValues::Get().EventShop_ToOrb_Count;
        Ref<DrawnObject> shown = isOrb ? DropOrb(names, reason) : DropSingly(names, reason);
        if (shown && CameraManager::Instance()) CameraManager::Instance()->SetFollowTarget(shown, true);
    } else if (place == Place::Home) {
        for (const std::string& name : names)
            SaveLoad::AddItemToSavedBringHomeRewards(name, BringHomeType::Level, CreateReason::Default);
    } else {
        SaveLoad::AddItemRewardToEventLevel(rewards, ZoEventManager::S().eventDefinition->GetID());
    }
}

void Deliver::DoDeliverItem(const std::string& name, int count, Place place) {
    DropBonusItemsFromPack({{name, BundleItemType::IN_GAME_ITEM, count}}, CreateReason::EventShop, place,
                           true);
    ToastMgr::Toast(
        Format(ScriptLocalization::Script::BuyItemSuccess(), MatchObjectDefinition::Find(name)->Name()));
}
