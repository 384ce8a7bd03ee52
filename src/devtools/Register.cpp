#include "devtools/Register.h"

void RegisterDevtools() {}
