// What people who can't see an edit are told of it.
#pragma once

#include <string>

#include "app/commands/job_command.h"

namespace app {

std::string SummaryOf(const IJobCommand& command);  // empty for what has no words

}  // namespace app
