#pragma once

void RegisterEggBank();
