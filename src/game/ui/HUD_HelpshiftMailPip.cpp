#include "ui/HUD_HelpshiftMailPip.h"

#include "engine/ui/UiSprite.h"

void HUD_HelpshiftMailPip::OnMessageCount(int unread) {
    for (const Ref<UiSprite>& sprite : GetComponentsInChildren<UiSprite>(true))
        sprite->SetEnabled(unread > 0);
}
