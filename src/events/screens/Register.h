#pragma once

void RegisterEventScreens();
