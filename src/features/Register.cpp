#include "features/Register.h"

void RegisterFeatures() {}
