#pragma once
#include "engine/core/Task.h"
#include "engine/ui/UiLabel.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"
#include "server/client/ServerSaves.h"

struct MetaInfoSaveData;

/// The login's screen for returning to a save that the server keeps.
class AutoSaveData_Definition : public ModalDialogDefinition {
public:
    AutoSaveData_Definition() : ModalDialogDefinition("UI_CloudSaveNew") {}
};

/// Asks whether a save should replace the one on this device.
class AutoSaveLoadConfirmDefinition : public ModalDialogDefinition {
public:
    explicit AutoSaveLoadConfirmDefinition(const MetaInfoSaveData& save);
    List<std::string> datas;  // its value, in the order of `AutoSaveDataList_DTO`
};

/// One save: its value, and when it was made.
class Component_SaveDataItem : public Component {
public:
    void ResetData();
    void SetData(const AutoSaveDataList_DTO& slot);
    bool IsEmpty() const { return !_dataListDto; }
    void SetClickAction(Callback<void(int slot)> action) { _clickAction = std::move(action); }
    void OnClick();
    static void Describe(Fields<Component_SaveDataItem>& fields);

private:
    std::vector<Ref<UiLabel>> GameData;
    Ref<UiLabel> UpdateTime, UpdateHours;
    std::optional<AutoSaveDataList_DTO> _dataListDto;
    Callback<void(int)> _clickAction;
};

class Component_AutoSaveData : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_AutoSaveData>& fields);

private:
    Task<> Init();
    void Click2DownloadSaveData(int slot);
    static Task<> StartDownloadSaveData(int slot);

    std::vector<Ref<Component_SaveDataItem>> SaveDataItems;  // by slot; the first is the save on this device
    Ref<Node> Mask, SaveDataPanel, container;
    Ref<UiLabel> NoSaveDataLable;
    float IpadScaleSize = 0.75f;
};

class Component_SaveDataConfirm : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_SaveDataConfirm>& fields);

private:
    std::vector<Ref<UiLabel>> gamedata;  // their texts are format patterns
    std::vector<std::string> m_patterns;
};
