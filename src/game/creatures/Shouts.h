#pragma once
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Ref.h"
#include "engine/core/Task.h"

class DrawnObject;

ENUM(ShoutCategoryID, EnemyAppear, UserDirect, BattleCry, Hi, MagicPool)
/// Named like the templates of the texts.
ENUM(ShoutPrefabID, FloatingTextPro_ShoutRed, FloatingTextPro_ShoutYelloPurple)

/// What dragons and zomblins call out, over their heads.
struct Shouts {
    static void LoadShouts();
    static void Register();
    /// A random one of that category, in quotes; empty (reported) if it has none.
    static std::string GetShout(ShoutCategoryID category);
    static void Shout(ShoutCategoryID category, ShoutPrefabID prefab, Ref<DrawnObject> aboveObject);
    static void Shout(const std::string& text, ShoutPrefabID prefab, Ref<DrawnObject> aboveObject);
};
