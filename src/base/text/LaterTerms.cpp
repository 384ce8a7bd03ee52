#include "text/LaterTerms.h"

#include "engine/text/Localization.h"
#include "text/ScriptLocalization.h"

namespace {
constexpr std::string_view k_terms[] = {"Script/AddOrb2Machine",
                                        "Script/AddOrb2MachineChain",
                                        "Script/AddOrbAllChain",
                                        "Script/AddOrbAllSame",
                                        "Script/BM_GoToMergeBubbleTips",
                                        "Script/BM_MakeBubbleTips1",
                                        "Script/BM_MakeOrbOFFTips",
                                        "Script/BM_MergeBubble5MinTips",
                                        "Script/BM_NotMakeOrbObjTips",
                                        "Script/BM_OrbNotFullTips",
                                        "Script/BM_OrbOutTips",
                                        "Script/BM_SortingTips",
                                        "Script/BM_UnlockWindowTips",
                                        "Script/EggNotStorable",
                                        "Script/EggStorageNoMoreCell",
                                        "Script/ES_E1",
                                        "Script/ES_E2",
                                        "Script/ES_E4",
                                        "Script/ES_UnlockWindowTips",
                                        "Script/ESUnlockByAds",
                                        "Script/ESUnlockByGold",
                                        "Script/EventChargerActivationInfo",
                                        "Script/EventChargerAlreadyCharged",
                                        "Script/EventChargerConfirm",
                                        "Script/HiddenBubblesTips_1",
                                        "Script/HiddenBubblesTips_2",
                                        "Script/HideBubbleTips_1",
                                        "Script/MakeOrbAllChain",
                                        "Script/MakeOrbAllSame",
                                        "Script/MakeOrbStop",
                                        "Script/MergeOrbConfirm",
                                        "Script/MP_NeedUnlockES",
                                        "Script/MP_NeedUnlockOrbMachine",
                                        "Script/NotEnough2AddMachine",
                                        "Script/OrbMachine_OrbCnt",
                                        "Script/ShowOrbInfoOff",
                                        "Script/ShowOrbInfoOn",
                                        "Script/UnlockChargerByAds",
                                        "Script/UnlockPreviousGridFirst",
                                        "Ads/MakeOrbForAds"};
}  // namespace

void LaterTerms::Register() {
    for (std::string_view term : k_terms)
        ScriptLocalizationRegister::Register(term, Localization::Get(term, "zh-CN"));
}

std::vector<std::string_view> LaterTerms::CheckUnLocalizedKey() {
    std::vector<std::string_view> missing;
    for (std::string_view term : k_terms)
        if (ScriptLocalization::Get(term).empty()) missing.push_back(term);
    return missing;
}
