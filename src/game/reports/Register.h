#pragma once

void RegisterReports();
/// For the developer panel.
void AddReportOptions();
