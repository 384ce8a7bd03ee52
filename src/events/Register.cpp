#include "events/Register.h"

void RegisterEvents() {}
