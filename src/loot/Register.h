#pragma once

void RegisterLoot();
