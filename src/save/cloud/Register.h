#pragma once

void RegisterCloudSave();
