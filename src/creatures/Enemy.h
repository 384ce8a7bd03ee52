#pragma once
#include "creatures/Being.h"

/// A zomblin.
class Enemy : public Being {};
