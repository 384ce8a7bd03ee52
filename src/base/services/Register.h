#pragma once

void RegisterServices();
