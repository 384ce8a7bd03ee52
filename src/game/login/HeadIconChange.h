#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiSprite;
struct DragonHead;

/// The head of a breed. Who has discovered the breed may choose it.
class HeadIconScrollItem : public Component {
public:
    void ShowHead(const DragonHead& head);
    void onClick();
    static void Describe(Fields<HeadIconScrollItem>& fields);

private:
    std::string iconName;
    bool unlocked = false;
    Ref<UiSprite> Sprite;
    Ref<Node> lockIcon, m_chosen;
};

/// Shows the best dragon of the chosen breed, as it lives in the camp.
class Component_HeaderSpawn : public Component {
public:
    void ShowFigure();
};

/// The player chooses a face for his camp.
class HeadIconChange : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    /// Those that can be chosen come first.
    void ShowHeads();
    static void Register();
    static void Describe(Fields<HeadIconChange>& fields);

private:
    Ref<UiGrid> container;
    Ref<Component_HeaderSpawn> m_figure;
};
