#pragma once
#include "engine/core/Component.h"

/// How an object moves while it idles. It stands still yet.
class Component_BaseAnimTween : public Component {};
