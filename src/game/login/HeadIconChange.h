#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiGrid;
class UiSprite;
struct DragonHead;

/// The head of a breed. Players who have discovered the breed can choose it.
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

/// Shows the best dragon of the chosen breed that the player has discovered.
class Component_HeaderSpawn : public Component {
public:
    void ShowFigure();
};

/// Lets the player choose a face for the camp.
class HeadIconChange : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    /// Shows the available ones first.
    void ShowHeads();
    static void Register();
    static void Describe(Fields<HeadIconChange>& fields);

private:
    Ref<UiGrid> container;
    Ref<Component_HeaderSpawn> m_figure;
};
