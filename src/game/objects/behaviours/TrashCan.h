#pragma once
#include <memory>

#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "objects/merge/ISavedPart.h"
#include "popups/ModalDialogDefinition.h"

class DrawnObject;
class FocalObjectView;
class LifeTimer;
class UiLabel;
struct SaveData_Trashcan;

ENUM(TrashStatus, None, Prepare, Trashing)

/// An object that swallows what is dropped on it. It takes its time, in which the player can have the thing
/// back.
class Component_TrashCan : public Component, public ISavedPart {
public:
    Component_TrashCan();
    ~Component_TrashCan() override;

    /// On a new can, or one that was loaded.
    static void BecomeTrashcan(Ref<DrawnObject> object);
    /// Whether the object can be dropped there now.
    static bool Accepts(const Ref<DrawnObject>& can, const Ref<DrawnObject>& object);
    /// Whether it would take the object if it weren't at work.
    static bool MustWait(const Ref<DrawnObject>& can, const Ref<DrawnObject>& object);
    /// The player dropped it there: answers whether it is gone into the can, or back where it was.
    static bool TakeDropped(const Ref<DrawnObject>& can, const Ref<DrawnObject>& rubbish);
    /// Opens or closes the panel that shows what is in it.
    static bool TogglePanel(const Ref<DrawnObject>& can);

    bool CanTrash() const { return rubbishState == TrashStatus::None; }
    bool IsDigesting() const { return rubbishState == TrashStatus::Trashing; }
    std::string GetRubbishPrefabName() const;
    void ReleaseRubbish();
    void SpeedUp();

    void Start() override;
    void Update() override;
    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject& record) override;

private:
    void AskFirst();
    void ConfirmTrash();
    void CancelTrash();
    void DigestionComplete();
    float GetSpeedUpTime() const;
    void OpenPopup();

    Ref<DrawnObject> m_can;
    Ref<LifeTimer> m_life;
    std::unique_ptr<SaveData_DrawnObject> rubbish;  // none when it is empty
    TrashStatus rubbishState = TrashStatus::None;
    int64_t completeUnix = 0;  // when it is done, in unix seconds
    bool waitUserOperate = false;
};

/// What is in a can, and how long still.
class TrashConfirmDefinition : public ModalDialogDefinition {
public:
    static constexpr const char* k_popup = "ModalDialogDestructionItem";
    TrashConfirmDefinition(std::string prefabName, std::string timer, Callback<void(bool isSpeedUp)> callback)
        : ModalDialogDefinition(k_popup),
          FocalObject(std::move(prefabName)),
          timerId(std::move(timer)),
          callBack(std::move(callback)) {}
    std::string FocalObject, timerId;
    Callback<void(bool isSpeedUp)> callBack;
};

class TrashCanConfirmPanel : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    static void Describe(Fields<TrashCanConfirmPanel>& fields);

private:
    void ConfirmTrash();
    void CancelTrash();
    void Hide();

    Shared<TrashConfirmDefinition> _definition;
    Ref<UiLabel> Cooldown;
    Ref<FocalObjectView> DrawnFocalObject;
};
