#include "save/cloud/ZoCloudSaveFix.h"

#include "engine/files/Preferences.h"

bool ZoCloudSaveFix::canApplyFix() {
    return Preferences::GetInt(KEY_SERVOQUILL_ID_MAPPED_ON_LAUNCH) == 1;
}
bool ZoCloudSaveFix::didApplyFix() {
    return Preferences::GetInt(KEY_CLOUD_SAVE_FIX_APPLIED) == 1;
}
