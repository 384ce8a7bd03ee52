#pragma once
#include <cstdint>

#include "data/TableNames.h"
#include "engine/core/Component.h"
#include "popups/ModalDialogDefinition.h"

/// The level's panel as a popup, for doors that aren't on the map.
class LevelInfoDefinition : public ModalDialogDefinition {
public:
    LevelInfoDefinition(std::string levelId, uint64_t originId, int cost)
        : ModalDialogDefinition("LevelInfoContainer"),
          LevelID(std::move(levelId)),
          OriginID(originId),
          cost(cost) {}
    std::string LevelID;
    uint64_t OriginID;  // of the door
    int cost;           // in addition to the level's own
};

class UiLabel;
class UiSprite;

class LevelInfoDialog : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
};

/// Moves the map to a level, and closes the list that it is in. Looks like the place on the map; closed
/// places can't be chosen.
class JumpLevelBtn : public Component {
public:
    void Start() override;
    void OnClick();
    static void Describe(Fields<JumpLevelBtn>& fields);

private:
    LevelName levelName;
    int levelIndex = 0;
    Ref<UiLabel> m_number, m_name;
    Ref<UiSprite> m_disc;
    Ref<Node> m_lock;
};
