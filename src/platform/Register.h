#pragma once

void RegisterGamePlatform();
