#include "engine/Register.h"

void RegisterEngine() {}
