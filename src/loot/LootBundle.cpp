#include "loot/LootBundle.h"

#include "board/grid/Board.h"
#include "objects/merge/DrawnObject.h"

Ref<DrawnObject> LootBundle::TryDrop_CheckFreeCells() {
    if (!HasLoot() || Board::Instance()->BoardTooFullFor(m_loot.First())) return nullptr;
    std::string next = m_loot.First();
    m_loot.RemoveAt(0);
    return DrawnObject::Create(next, CreateReason::FromOrb);
}
