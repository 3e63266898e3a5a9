/*
 * Starts the application in the page that loaded it.
 */
#include "app/application.h"
#include "web/host/run.h"

int main() {
    web::Run(app::Start);
}
