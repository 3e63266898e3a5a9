// What is stored of the ordered renders, beside the endpoints (renders.cpp) and the queue that makes them.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "cloud/render_order.h"
#include "cloud/service.h"

namespace cloud {

const std::string JOBS = "jobs";        // the collection of the uploaded descriptions
const std::string RENDER = "1";         // a job has one
const std::string PICTURE = "picture";  // a render's files in its folder, whatever people call them
const std::string PREVIEW = "picture_preview.jpg";

std::filesystem::path DescriptionOf(Service& service, const std::string& job);
void EndRender(Service& service, const std::string& job, const std::string& error,
               const std::vector<std::string>& notes);
// False when there is a finished picture that is to stay.
bool DeleteRender(Service& service, const std::string& job, bool evenFinished = true);
// Of those whose home never came: the page was closed, or the connection broke. They cost nothing and wait
// for nobody.
void EndLostOrders(Service& service);

// Whether the account may order another one, with an order of that size. Renders that nobody finds any more
// make room for it.
bool HasRoomForRender(Service& service, int64_t account, size_t orderSize);

int CostOf(const Service& service, const RenderOrder& order);
int CreditsOf(Service& service, int64_t account);

}  // namespace cloud
