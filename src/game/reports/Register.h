#pragma once

void RegisterReports();
