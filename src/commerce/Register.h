#pragma once

void RegisterCommerce();
