#pragma once

void RegisterReports();
/// In the developer's panel.
void AddReportOptions();
