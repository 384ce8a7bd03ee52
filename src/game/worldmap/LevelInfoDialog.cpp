#include "worldmap/LevelInfoDialog.h"

#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "level/ConfigMgr.h"
#include "level/LevelData.h"
#include "level/NecessaryLevelData.h"
#include "popups/PopupManager.h"
#include "worldmap/Component_NGUI_LevelInfoPanel.h"
#include "worldmap/MapLocationMgr.h"
#include "worldmap/WorldMapManager.h"
#include "worldmap/WorldMap_UIEventHandler.h"

void LevelInfoDialog::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    auto info = definition.As<LevelInfoDefinition>();
    auto panel = GetComponent<Component_NGUI_LevelInfoPanel>();
    panel->OriginID = info->OriginID;
    panel->ShowForLevel(info->LevelID, info->cost);
}

void JumpLevelBtn::Describe(Fields<JumpLevelBtn>& fields) {
    using T = JumpLevelBtn;
    fields.Add<&T::levelName>().Add<&T::levelIndex>();
    fields.Require<&T::m_number>().Require<&T::m_name>().Require<&T::m_disc>().Require<&T::m_lock>();
    fields.Handler<&T::OnClick>();
}
void JumpLevelBtn::Start() {
    SetText(m_number, std::to_string(levelIndex));
    if (const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(levelName))
        SetText(m_name, level->NameOnMap());
    Shared<MapLocationDefinition> place =
        WorldMapManager::Exists() ? WorldMapManager::Instance()->GetLocationForLevelID(levelName) : nullptr;
    bool isOpen = place && place->IsUnlocked();
    auto looks = MapLocationDisplayDefinitions::Load().DisplayDefinitions;
    if (place && size_t(place->SpriteIndex) < looks.size()) {
        auto& look = looks[size_t(place->SpriteIndex)];
        bool isWon = place->ActiveLevelData() && place->ActiveLevelData()->EverCompleted();
        m_disc->SetSprite(isWon && look.WonIcon ? look.WonIcon : look.Icon);
    }
    Show(m_lock, !isOpen);
    GetComponent<UiButton>()->SetUsable(isOpen);
}
void JumpLevelBtn::OnClick() {
    if (!WorldMapManager::Exists()) return;
    if (levelName.empty()) LogError("没有设置跳转关卡 , 默认跳转到家园");
    // A panel for another place would no longer fit.
    if (WorldMap_UIEventHandler::Exists()) WorldMap_UIEventHandler::Instance()->LevelInfoPanelScript->Close();
    WorldMapManager::Instance()->MoveToLevel(levelName.empty() ? "Level_Home" : levelName, true);
    PopupManager::HideCurrent();
}
