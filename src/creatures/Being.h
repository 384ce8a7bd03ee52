#pragma once
#include "objects/merge/DrawnObject.h"

/// What moves over the board by itself.
class Being : public DrawnObject {};
/// A dragon.
class Monster : public Being {};
/// A zomblin.
class Enemy : public Being {};
