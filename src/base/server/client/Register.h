#pragma once

void RegisterServerClient();
