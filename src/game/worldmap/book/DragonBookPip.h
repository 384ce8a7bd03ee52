#pragma once
#include "engine/core/Component.h"

class DrawnObject;
class UiLabel;

/// Opens the dragon book, in a camp whose dragons have some power. Shows how many kinds of dragons
/// and eggs could be merged.
class DragonBookPip : public Component {
public:
    static constexpr const char* k_book = "ModalDragonBook_v2";

    static bool ShouldDragonBookButtonBeVisible();
    static void ShowDragonBook();

    void Awake() override;
    void OnEnable() override { IsDirty = true; }
    void LateUpdate() override;
    void OnClick();
    static void Describe(Fields<DragonBookPip>& fields);

private:
    void TryUpdateDragonBookPIP(Ref<DrawnObject> object);
    void TryAppear();
    void OnPopup(bool) { IsDirty = true; }  // the player may have changed the preferred merges

    bool IsDirty = true;  // recounted at the end of the frame
    Ref<Node> m_pip;
    Ref<UiLabel> m_count;
};
