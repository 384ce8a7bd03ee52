#pragma once
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiSprite;
struct DragonHead;

/// Which heads can be chosen, and how the others look.
struct HeadIconDisplayConf {
    Callback<bool(const DragonHead&)> IsUnlock;  // without it, who has discovered a breed may choose it
    bool HideLockedIcon = false, ShowMergeSprite = false, ShowLockSprite = true;
    bool ButtonDisabledWhenLocked = false;
};

/// The head of a breed.
class HeadIconScrollItem : public Component {
public:
    void ShowHead(const DragonHead& head, bool isUnlocked, const HeadIconDisplayConf& look);
    void onClick();    // it becomes the camp's face
    void SwitchTab();  // its breed is looked for
    static void Describe(Fields<HeadIconScrollItem>& fields);

private:
    std::string id, iconName;
    bool unlocked = false;
    Ref<UiSprite> Sprite;
    Ref<Node> lockIcon, m_chosen, Indicate;
};

/// The heads of all breeds. The player chooses a face for his camp, or a breed in the dragon book or in the
/// egg storage.
class HeadIconChange : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    /// Those that can be chosen come first.
    void ShowHeads();
    void Choose(const std::string& breed);
    static void Register();
    static void Describe(Fields<HeadIconChange>& fields);

private:
    std::string iconPrefab;  // the template of a head
    Ref<UiGrid> container;
    Ref<UiSprite> m_figure;      // the best dragon of the chosen breed
    bool ShowMergeInfo = false;  // mark the breeds of which some can be merged
    HeadIconDisplayConf _conf;
    Callback<void(std::string)> onClickAction;  // gets the breed; else the dragon book opens there
};
