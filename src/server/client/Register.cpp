#include "server/client/Register.h"

#include "server/client/ReceiveReward.h"

void RegisterServerClient() {
    RegisterComponent<ReceiveReward>();
}
