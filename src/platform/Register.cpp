#include "platform/Register.h"

void RegisterGamePlatform() {}
