#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/core/Object.h"
#include "engine/core/Ref.h"

class DrawnObject;

/// The loot that an object carries: templates, in the order in which they come out.
class LootBundle : public Object {
public:
    void AddLoot(const std::string& prefabName) { m_loot.Add(prefabName); }
    int Count() const { return m_loot.Count(); }
    bool HasLoot() const { return Count() > 0; }
    bool NeedSellConfirm() const { return Count() > 4; }
    /// The next one; none while the board has no room for it.
    Ref<DrawnObject> TryDrop_CheckFreeCells();
    void TriggerChanged() {}

private:
    List<std::string> m_loot;
};
