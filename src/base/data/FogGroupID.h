#pragma once
#include "engine/core/Enum.h"

/// The areas that fog can cover, by name: "A" to "Z" and similar, "Key_A" to "Key_Z", "WorkFog_1" to
/// "WorkFog_200". Maps, goals and saves refer to them.
enum class FogGroupID : int { NONE = 0 };
const EnumInfo& EnumInfoOf(FogGroupID);
