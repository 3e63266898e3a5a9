// Stands in for the product's web site: registration, password requests and the support page.
#include "cloud/secrets.h"
#include "cloud/service.h"

namespace cloud {

void AddSite(Routes&, Service&) {}

}  // namespace cloud
