#pragma once
#include "engine/core/Component.h"
#include "loot/LootAdsDefinition.h"
#include "objects/merge/ISavedPart.h"

class DrawnObject;

/// Deals an object's loot one by one in shuffled order, and reshuffles once all are dealt.
class Component_Jackpot : public Component, public ISavedPart {
public:
    /// For kinds that have one. A loaded object gets its own group only here, once its work is known.
    static void AddTo(Ref<DrawnObject> object);
    static void AddToLoaded(Ref<DrawnObject> object, const SaveData_DrawnObject& record);
    /// The next item.
    LootAdsDefinition::Drawn Prob();
    void SavePart(SaveData_DrawnObject& record) const override;
    void LoadPart(const SaveData_DrawnObject& record) override;

private:
    bool Init();

    LootAdsDefinition::LootJackpot _jackpot;
};
