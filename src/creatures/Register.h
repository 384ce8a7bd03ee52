#pragma once

void RegisterCreatures();
