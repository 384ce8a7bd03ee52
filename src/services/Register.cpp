#include "services/Register.h"

void RegisterServices() {}
