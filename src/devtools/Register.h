#pragma once

void RegisterDevtools();
