#include "commerce/offers/Register.h"

#include "commerce/offers/BundleService.h"
#include "commerce/offers/Component_GiftPack.h"
#include "commerce/offers/Component_NGUI_ManualTimedOffer.h"
#include "commerce/offers/ModalEventTimedOffer.h"
#include "commerce/offers/Modal_TimedBonus.h"
#include "commerce/offers/Modal_TimedBundle.h"
#include "commerce/offers/OfferChests.h"
#include "commerce/offers/ServerTimedOffers.h"
#include "core/game/SavedParts.h"
#include "core/game/SceneScript.h"
#include "core/services/ZoServices.h"
#include "data/FCConsts.h"
#include "engine/script/Console.h"
#include "engine/text/Numbers.h"
#include "events/live/Modal_FinalEventMissionReward_Item.h"
#include "save/records/PlayerRecord.h"
#include "save/store/PlayersNotes.h"
#include "services/GameStatsService.h"
#include "ui/notices/Announcements.h"

void RegisterOffers() {
    AddOfferOptions();
    // Pretends that the camp has that many stars.
    Console::AddCommand("CampStars", [](const std::vector<std::string>& words) {
        ZoServices::GetGameStatsService().Update("hometotalstar", Parse<int>(words.at(0)));
    });
    BundleService::Register();
    OfferChests::Register();
    RegisterComponent<Modal_TimedBundle>();
    RegisterComponent<Modal_TimedBonus>();

    Console::AddValue("bundles", [] { return std::to_string(ServerTimedBundleMgr::Bundles().Count()); });
    SceneScript::At(SceneMoment::StaysOpen, [] {
        if (ServerTimedBundleMgr::AreOver() && ZoServices::IsReady())
            ServerTimedBundleMgr::RequestData().Forget();
    });
    RegisterComponent<Componet_ServerTimedBundleMgr>();
    Announcements::Add(AnnouncementID::Offer, &Componet_ServerTimedBundleMgr::Due);
    RegisterComponent<Component_NGUI_ServerTimedOffer>();
    RegisterComponent<Component_NGUI_ManualTimedOffer>();
    Announcements::Add(AnnouncementID::BabyDragons, &Component_NGUI_ManualTimedOffer::Due);
    RegisterComponent<Component_NGUI_ModalEventTimedOffer>();
    RegisterComponent<Modal_FinalEventMissionReward_Item>();

    for (const char* note : {ServerTimedBundleMgr::k_bought, ServerTimedBundleMgr::k_presented,
                             FCConsts::BUNDLE__BABY_DRAGON_PACK_2})
        PlayersNotes::Add(note);

    GiftPackDefinition::Register();
    RegisterComponent<Component_GiftPack>();
    SceneScript::At(SceneMoment::CampLoaded, &GiftPackMgr::OnHomeLoadComplete);
    SceneScript::At(SceneMoment::CampLoaded, [] { GiftPackMgr::DeliverGifts().Forget(); });
    Component_GiftPack::RegisterCalls();
    SavedParts<SaveData_PlayerData>::Add(
        [](SaveData_PlayerData& saved) { GiftPackMgr::SavePart(saved.m_shopSaveData); },
        [](const SaveData_PlayerData& saved) { GiftPackMgr::LoadPart(saved.m_shopSaveData); });
}
