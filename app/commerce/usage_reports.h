// Tells the usage metrics what people add and take away, how large their projects are, and what all of it
// costs.
#pragma once

#include "app/core/service.h"

namespace app {

struct ObjectJson;
struct SceneLowJSon;

// Hears of it by itself, from when it is first asked for. Projects are taken as they are at that moment; the
// figures that the cloud has to tell are waited for.
class UsageReports : public Service<UsageReports> {
public:
    UsageReports();

private:
    static void ReportAdded(const ObjectJson& product);
    static void ReportRemoved(const ObjectJson& product);
    static void ReportOpened(const SceneLowJSon& project);
    static void ReportStored(const SceneLowJSon& project);
};

}  // namespace app
