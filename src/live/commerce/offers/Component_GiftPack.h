#pragma once
#include "commerce/offers/GiftPacks.h"
#include "engine/core/Component.h"

class LifeTimer;

/// Makes an object a gift: tapping it offers its pack. Once that is bought, or its time is up, it leaves
/// its loot and disappears.
class Component_GiftPack : public Component {
public:
    static void RegisterCalls();

    void SetGiftItem(Shared<GiftItem> item);
    void ShowIapPanel();

    void Start() override;
    void OnDestroy() override;

private:
    void Finish();
    void ShowTimeLeft();

    Shared<GiftItem> giftItem;
    Ref<LifeTimer> lifeTimer;
};
