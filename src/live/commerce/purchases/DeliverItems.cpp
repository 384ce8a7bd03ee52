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
#include "popups/GuiManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/SaveLoad.h"
#include "server/client/RewardData.h"
#include "text/ScriptLocalization.h"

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
/// Things by name, repeated by count. Unknown ones are left out; the rest of the product still arrives.
List<std::string> NamesOf(const std::vector<BundleItem>& items) {
    List<std::string> names;
    for (const BundleItem& item : items) {
        if (!MatchObjectDefinition::Find(item.BundleItemID))
            LogError("a product contains an unknown object: " + item.BundleItemID);
        else
            for (int i = 0; i < item.Amount; ++i) names.Add(item.BundleItemID);
    }
    return names;
}

/// When the player is leaving, the board may already be saved.
bool IsLeaving() {
    return Game::S().IsChangingScenes;
}

void Drop(const List<std::string>& names, CreateReason reason, bool inOrb) {
    Ref<DrawnObject> shown = inOrb ? DropOrb(names, reason) : DropSingly(names, reason);
    if (shown && CameraManager::Instance()) CameraManager::Instance()->SetFollowTarget(shown, true);
}
}  // namespace

void Deliver::DropBonusItemsFromPack(const std::vector<BundleItem>& items, CreateReason reason) {
    List<std::string> names = NamesOf(items);
    if (names.IsEmpty()) return;
    if (Game::InHomeCampArea() && !IsLeaving()) return Drop(names, reason, false);
    for (const std::string& name : names)
        SaveLoad::AddItemToSavedBringHomeRewards(name, BringHomeType::Level, CreateReason::Default);
}

void Deliver::DoDeliverItem(const std::string& name, int count, const std::string& eventId) {
    const auto& event = ZoEventManager::S().eventDefinition;
    if (Game::InAnEventArea() && !IsLeaving() && event && event->GetID() == eventId)
        Drop(NamesOf({{name, BundleItemType::IN_GAME_ITEM, count}}), CreateReason::EventShop,
             count > TableValues::Get().EventShop_ToOrb_Count);
    else
        SaveLoad::AddItemRewardToEventLevel({{name, count}}, eventId);
    ToastMgr::Toast(
        Format(ScriptLocalization::Script::BuyItemSuccess(), MatchObjectDefinition::Find(name)->Name()));
}
