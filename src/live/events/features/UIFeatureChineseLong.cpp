#include "events/features/UIFeatureChineseLong.h"

#include <algorithm>

#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "data/ContentForms.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/script/Console.h"
#include "engine/text/Format.h"
#include "engine/text/Numbers.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "level/Level.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelCompanionRecords.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr const char* k_feature = "ChineseLong";

std::string FileOf(const std::string& level) {
    return level + "_" + k_feature;
}
/// An empty line makes room for the other one.
void ShowLine(const Ref<UiLabel>& label, const std::string& text) {
    SetText(label, text);
    Show(label, !text.empty());
}
}  // namespace

void UIFeatureChineseLong::Describe(Fields<UIFeatureChineseLong>& fields) {
    using T = UIFeatureChineseLong;
    fields.Add("Config", &T::m_config).Add("Cooldown", &T::m_cooldown).Add("Count", &T::m_count);
    fields.Handler<&T::ShowDialog>();
}

void UIFeatureChineseLong::Init(const ZoEventCustomData& event, const LevelData&) {
    const std::string& text = event.UILevelFeaturesConfig.At(GetName());
    auto config = FromJsonText<ChineseLongData::Config>(text, true);
    if (config && std::min(config->SpawnEnemyTime, config->SpawnEnemyTimeV2) < 1) config.reset();
    if (!config) LogError("the year beasts of an event can't be read: " + text);
    const std::string level = event.levelName;
    m_data = Make<ChineseLongData>(config.value_or(m_config), level);
    if (ZoSaveLoad::HasGameData(FileOf(level)))
        if (auto record = ZoSaveLoad::LoadIfSound<SaveData_LevelChineseLong>(FileOf(level)))
            m_data->LoadFromSaveData(*record);

    GameEventLevelSave::Listen({this, [this](SaveFiles& files) {
                                    files.trees.Set(FileOf(Game::S().CurrentLevel->ID),
                                                    records::Export(m_data->GetSaveData()));
                                }});
    GameEvent_LevelClearData::Listen({this, [=](const std::string& cleared) {
                                          if (cleared == level)
                                              ZoSaveLoad::ClearLevelFeatureData(level, k_feature).Forget();
                                      }});
    GameEvent_ChineseLongSeedFind::Listen({this, [this](Ref<DrawnObject>) { m_data->ToPhaseV2(); }});
}

void UIFeatureChineseLong::UpdateWithoutScale(float seconds) {
    m_data->Update(seconds);
    if (m_data->GetPhase() == 0) {
        ShowLine(m_cooldown, TimeSpans::Format(m_data->GetTimerV1()));
        return ShowLine(m_count, "");
    }
    const TimerData& charges = m_data->GetTimerV2();
    ShowLine(m_cooldown, charges.IsFull() ? "" : TimeSpans::Format(charges.RemainingTime));
    ShowLine(m_count, Format(Texts::NianBeastsNumbe(), charges.rechargeCount));
}

void UIFeatureChineseLong::ShowDialog() {
    PopupManager::Show(Make<ChineseLongDialogDefinition>(m_data));
}

void UIFeatureChineseLong::Register() {
    RegisterSettings<ChineseLongData::Config>(std::string(k_settings) + k_feature);
    RegisterComponent<UIFeatureChineseLong>();
    RegisterComponent<Component_NGUI_ChineseLong>();
    // For developers. "YearBeastTime 5 5" makes beasts appear every 5 seconds in both phases.
    using Words = std::vector<std::string>;
    Console::AddCommand("YearBeastTime", [](const Words& words) {
        Present().ResetTime(Parse<int>(words.at(0)), Parse<int>(words.at(1)));
    });
    Console::AddCommand("YearBeastPhase", [](const Words&) { Present().ResetPhase(); });
    Console::AddCommand("YearBeastSeed", [](const Words&) { GameEvent_ChineseLongSeedFind::Fire(nullptr); });
}

ChineseLongData& UIFeatureChineseLong::Present() {
    return *UI_FeatureController::Find<UIFeatureChineseLong>(k_feature)->m_data;
}

// ---- The dialog ----

void Component_NGUI_ChineseLong::Describe(Fields<Component_NGUI_ChineseLong>& fields) {
    using T = Component_NGUI_ChineseLong;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Add("Phase0", &T::m_phase0).Add("Phase1", &T::m_phase1).Add("Progress", &T::m_progress);
    fields.Add("ProgressLabel", &T::m_progressLabel).Add("Count", &T::m_count).Add("Spawn", &T::m_spawn);
    fields.Handler<&T::SpawnEnemy>();
}

void Component_NGUI_ChineseLong::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    m_data = dynamic_cast<ChineseLongDialogDefinition&>(*definition).data;
    Update();
}

void Component_NGUI_ChineseLong::Update() {
    if (!m_data) return;
    bool isPhase1 = m_data->GetPhase() == 1;
    Show(m_phase0, !isPhase1);
    Show(m_phase1, isPhase1);
    if (!isPhase1) {
        SetValue(m_progress, m_data->GetTimerV1Value());
        SetText(m_progressLabel, TimeSpans::Format(m_data->GetTimerV1()));
        return SetText(m_count, "");
    }
    const TimerData& charges = m_data->GetTimerV2();
    SetValue(m_progress, float(charges.RemainingTime / charges.Duration));
    SetText(m_progressLabel, charges.IsFull() ? "--:--" : TimeSpans::Format(charges.RemainingTime));
    SetText(m_count, Format("{0}/{1}", charges.rechargeCount, charges.rechargeMax));
    SetColor(m_spawn->GetComponent<UiWidget>(),
             charges.rechargeCount > 0 ? Color{1, 1, 1} : Color{0.5f, 0.5f, 0.5f});
}

void Component_NGUI_ChineseLong::SpawnEnemy() {
    if (!m_data->SpawnEnemy2()) ToastMgr::Toast(Texts::NianNotReady());
}
