#include "features/PreregistrationGift.h"

#include "core/game/Game.h"
#include "core/game/SavedParts.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Log.h"
#include "engine/platform/Device.h"
#include "engine/text/Localization.h"
#include "foundation/ITimerService.h"
#include "loot/LootAdsDefinition.h"
#include "objects/merge/DrawnObject.h"
#include "popups/ModalGenericDefinition.h"
#include "save/records/PlayerRecord.h"
#include "ui/notices/Announcements.h"

namespace {
struct State {
    bool isGiven = false;
};
}  // namespace

void PreregistrationGift::Register() {
    SavedParts<SaveData_PlayerData>::AddPairs(
        [](auto& saved, auto copy) { copy(saved.recivedJapanPreregist, Static<State>().isGiven); });
    Announcements::Add(AnnouncementID::Gift, &PreregistrationGift::TryGive);
}

Shared<ModalDialogDefinition> PreregistrationGift::TryGive() {
    auto* clock = ServiceLocator::Instance().TryGetService<ITimerService>();
    if (!Game::InHomeCampArea() || Device::Language() != SystemLanguage::Japanese ||
        Static<State>().isGiven || !clock || clock->UtcNow() >= DateTime(2020, 9, 8))
        return {};
    const std::string content = "17";
    Ptr<LootAdsDefinition> loot = LootAdsDefinition::Find(content);
    if (!loot) {
        LogError("该掉落组没有掉落物品" + content);
        return {};
    }
    DrawnObject::CreateAtPointAndSwoopToFreeCell(*loot, {});
    Static<State>().isGiven = true;
    ZoSaveLoad::AutoSaveLevel();
    auto message = ModalGeneric1ButtonDefinition::Create(Localization::Get("Script/preregistContenTitle"),
                                                         Localization::Get("Script/preregistContent"));
    message->FocalObject = "Dragon_Sakura_1_Root";
    return message;
}
