#include "creatures/Register.h"

#include "creatures/Enemy.h"
#include "creatures/Monster.h"

void RegisterCreatures() {
    RegisterComponent<Monster>();
    RegisterComponent<Enemy>();
}
