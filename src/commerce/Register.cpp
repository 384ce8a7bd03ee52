#include "commerce/Register.h"

void RegisterCommerce() {}
