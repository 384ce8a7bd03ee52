#include "ads/HUD_Button_Ad.h"

#include "engine/core/EngineRandom.h"
#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"
#include "objects/merge/DrawnObject.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/InnerMetrics.h"
#include "reports/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "ui/HUDButtonSpotManager.h"
#include "ui/InLevel_UIEventHandler.h"

namespace Texts = ScriptLocalization::Script;

void HUD_Button_Ad::Describe(Fields<HUD_Button_Ad>& fields) {
    using T = HUD_Button_Ad;
    fields.Add("rewards", &T::m_rewards).Require<&T::m_drawnButtonIcon>().Handler<&T::Event_Pressed>();
}

Ref<Node> HUD_Button_Ad::AdButtonObj() {
    return InLevel_UIEventHandler::Exists() ? InLevel_UIEventHandler::Instance()->AdHudButton : nullptr;
}

std::string HUD_Button_Ad::RandomReward() const {
    return m_rewards.empty() ? "" : m_rewards[size_t(EngineRandom::Int(0, int(m_rewards.size())))];
}

void HUD_Button_Ad::Start() {
    m_reward = RandomReward();
    RefreshButtonRewardIcon();
}

void HUD_Button_Ad::RefreshButtonRewardIcon() {
    if (!m_reward.empty()) DrawnObject::CreateIcon_ForNGUI(m_reward, {.container = m_drawnButtonIcon});
}

void HUD_Button_Ad::Event_Pressed() {
    ZoAnalyticsHelper::SendUIEvent("HUD", "Ad");
    InnerMetrics::S().TimeStamp_MostRecentAdDialog = TimeStamp().GetSaveDataObject();
    auto question = ModalGeneric2ButtonDefinition::Create(Texts::Dialog_WatchAdConfirm_Title(),
                                                          Texts::Dialog_WatchAdConfirm_Body(),
                                                          Texts::Button_WatchForEgg());
    question->DeclineButtonLabel = Texts::Button_HideThis();
    question->ConfirmCallback = {this, &HUD_Button_Ad::Event_TriggerAd};
    question->CloseWithExternalTap = false;
    question->FocalObject = "EggBankMystery";
    question->ShowRaysForFocalObject = true;
    PopupManager::Show(question, PopupAdditionMode::STACK);
    HUDButtonSpotManager::UpdateButtonVisibility();
}

void HUD_Button_Ad::Event_TriggerAd() {
    AdManager::TryShowRewardedAd(m_reward, RandomReward());
}
