// Tells the usage metrics how large a project is and what its furniture costs.
#pragma once

namespace app {

struct SceneLowJSon;

// Both take the home as it is now; the figures that the cloud has to tell are waited for.
void ReportOpened(const SceneLowJSon& project);
void ReportSaved(const SceneLowJSon& project);

}  // namespace app
