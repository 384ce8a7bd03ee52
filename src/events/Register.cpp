#include "events/Register.h"

#include "events/Component_ServerCurrencyBar.h"

void RegisterEvents() {
    RegisterComponent<Component_ServerCurrencyBar>();
}
