/*
 * Builds the shared state in the order in which the header declares the members, so the folder's
 * lock is constructed before the database in that folder is recovered and opened.
 */
#include "cloud/service.h"

namespace cloud {

static Options WithContent(Options options) {
    if (options.content.empty()) options.content = ZELMORA_CONTENT;
    return options;
}

Service::Service(Options given)
    : options(WithContent(std::move(given))),
      lock(options.data),
      reserve(options.data),
      database(Recover(options.data / "cloud.db")),
      files(options.data / "files"),
      copies(database, CopyOf(options.data / "cloud.db")),
      demo(options.content / "catalogue") {}

}  // namespace cloud
