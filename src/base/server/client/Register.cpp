#include "server/client/Register.h"

#include "data/ContentForms.h"
#include "server/client/FenServerCfg.h"

void RegisterServerClient() {
    RegisterSettings<FenServerCfg>("config/FenServerCfg");
}
