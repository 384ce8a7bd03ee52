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

/// An object that swallows what is dropped on it. Until it is done, the player can take the thing back.
class Component_TrashCan : public Component, public ISavedPart {
public:
    Component_TrashCan();
    ~Component_TrashCan() override;

    /// For a new can, or a loaded one.
    static void BecomeTrashcan(Ref<DrawnObject> object);
    /// Whether the object can be dropped there now.
    static bool Accepts(const Ref<DrawnObject>& can, const Ref<DrawnObject>& object);
    /// Whether it would accept the object if it weren't busy.
    static bool MustWait(const Ref<DrawnObject>& can, const Ref<DrawnObject>& object);
    /// The player dropped it there. Returns whether that is settled: it is in the can, or back where it was.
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
    std::unique_ptr<SaveData_DrawnObject> rubbish;  // null when it is empty
    TrashStatus rubbishState = TrashStatus::None;
    int64_t completeUnix = 0;  // when it is done, in unix seconds
    bool waitUserOperate = false;
};

/// Shows what is in a can, and for how much longer.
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
