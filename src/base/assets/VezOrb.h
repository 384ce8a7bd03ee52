#pragma once
#include "engine/core/Component.h"

/// Marks the child that is its template's picture, if several are drawn.
class VezOrb : public Component {};
