#pragma once
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "foundation/TimerData.h"
#include "objects/merge/ISavedPart.h"
#include "text/IFollowsLanguage.h"

class Component_ProgressMeter;
class DrawnObject;
class UiLabel;
class UiProgressBar;

ENUM(ItemLevelStaus, LOCKED, NORMAL, IN_PROGRESS, COMPLETE)

/// A door from the camp into a level. It shows how the player did there, and disappears after a while.
/// Players who win the level find something behind it.
class Component_LevelMeter : public Component, public ISavedPart, public IFollowsLanguage {
public:
    ItemLevelStaus currentStatus = ItemLevelStaus::LOCKED;
    std::string MLevelID;

    /// Shows or hides its panel.
    void Click();
    /// Its button.
    void OnClick();
    void StopTimer();
    /// For developers: reduces the time that is left to this.
    void Debug_SetTimeRemaining(double seconds);

    void Awake() override;
    void Start() override;
    void OnDestroy() override;
    void ShowLanguage() override { RefreshDisplay(); }
    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject& record) override;

private:
    std::string TimerId() const;
    void FindLevel();
    void StartTimer();
    void OnTimer(std::string id, double duration, double remaining, EnumTimerStatus status);
    void Expire();
    void RefreshDisplay();
    void AskToOpen();

    Ref<DrawnObject> m_drawnObject;
    Ref<Component_ProgressMeter> m_progressMeter;
    bool _visible = false;
    bool invalid = false;  // expired, or collected
    double timeRemaining = 0, timeDuration = 0;
};

/// On the panel over the door.
class Component_LevelMeterUI : public Component {
public:
    Ref<Node> Lock, StarContainer;
    Ref<UiLabel> StatueLabel, LevelName;
    void SetLevelStar(int stars);
    static void Describe(Fields<Component_LevelMeterUI>& fields);

private:
    std::vector<Ref<Node>> Stars;  // for stars that were won
};
