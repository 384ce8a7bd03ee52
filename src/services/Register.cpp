#include "services/Register.h"

#include "core/game/SavedParts.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/core/Errors.h"
#include "engine/core/Static.h"
#include "engine/script/Console.h"
#include "engine/text/Localization.h"
#include "save/records/ProgressRecords.h"
#include "services/InnerMetrics.h"
#include "services/ReRir.h"
#include "services/ads/NativeDialogAds.h"
#include "services/policy/GDPRClientService.h"
#include "services/policy/GDPRDialogs.h"

namespace {
/// How the last video that a script offered has ended.
struct Offered {
    std::string outcome = "none";
};

Task<> OfferVideo() {
    Static<Offered>().outcome = "none";
    std::optional<bool> answer =
        co_await ReRir::ShowRewardVideoWithPopupNew(Localization::Get("Ads/Ads_Tips_7"), "test_video");
    Static<Offered>().outcome = !answer ? "closed" : *answer ? "rewarded" : "failed";
}

using DialogType = GDPRDialogController::DialogType;
Ref<GDPRDialogController> PolicyDialogs() {
    return dynamic_cast<GDPRClientService&>(ZoServices::GetGDPRService()).Dialogs();
}
}  // namespace

void RegisterServices() {
    RegisterGDPRDialogs();
    SavedParts<SaveData_InnerMetrics>::Register(LoadScriptID::LoadInnerMetrics, ZoSaveLoad::METRICS);
    SavedParts<SaveData_InnerMetrics>::AddPairs([](auto& saved, auto copy) {
        copy(saved.GemsSpent, InnerMetrics::S().GemsSpent);
        copy(saved.GemsPurchased, InnerMetrics::S().GemsPurchased);
        copy(saved.NumPurchasesMade, InnerMetrics::S().NumPurchasesMade);
        copy(saved.TimeStamp_MostRecentSpend, InnerMetrics::S().MostRecentSpend);
    });
    Console::AddCommand("ads", [](const std::vector<std::string>& words) {
        auto videos = ParseEnum<TestVideos>(words.at(0));
        if (!videos) throw FormatError("test videos don't do this: " + words[0]);
        NativeDialogAds::SetVideos(*videos);
    });
    Console::AddCommand("video", [](const std::vector<std::string>&) { OfferVideo().Forget(); });
    Console::AddValue("video", [] { return Static<Offered>().outcome; });
    // policy DIALOG ...: the dialogs of the data policy, one after the other.
    Console::AddCommand("policy", [](const std::vector<std::string>& words) {
        for (const std::string& word : words)
            PolicyDialogs()->BuildQueue().Add(ParseEnum<DialogType>(word).value(),
                                              {.SHOW_WITH_ALLOW_DENY = true});
        PolicyDialogs()->Dequeue();
    });
    Console::AddValue("policy", [] {
        bool isUp = ServiceLocator::Instance().HasService<IGDPRClientService>();
        return EnumText(isUp ? PolicyDialogs()->CurrentDialogType() : DialogType::None);
    });
    Console::AddValue("consent", [] { return EnumText(ZoServices::GetGDPRService().GetConsentStatus()); });
}
