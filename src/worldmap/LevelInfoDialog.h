#pragma once
#include <cstdint>

#include "data/TableNames.h"
#include "engine/core/Component.h"
#include "ui/popups/ModalDialogDefinition.h"

/// The level's panel as a popup, for doors that lie elsewhere than on the map.
class LevelInfoDefinition : public ModalDialogDefinition {
public:
    LevelInfoDefinition(std::string levelId, uint64_t originId, int cost)
        : ModalDialogDefinition("LevelInfoContainer"),
          LevelID(std::move(levelId)),
          OriginID(originId),
          cost(cost) {}
    std::string LevelID;
    uint64_t OriginID;  // of the door
    int cost;           // on top of the level's own
};

class LevelInfoDialog : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
};

/// Moves the map to a level.
class JumpLevelBtn : public Component {
public:
    void Start() override;
    void OnClick();
    static void Describe(Fields<JumpLevelBtn>& fields);

private:
    LevelName levelName;
    int levelIndex = 0;
};
