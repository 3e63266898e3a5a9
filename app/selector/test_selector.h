// The project selector after the sign-in, with a real local cloud, for tests.
#pragma once

#include <gtest/gtest.h>

#include "app/application.h"
#include "app/core/session.h"
#include "app/net/accounts/credentials.h"
#include "app/net/test_client.h"
#include "app/selector/thumbnail_tile.h"
#include "app/ui/loading.h"
#include "cloud/test_cloud.h"
#include "headless/robot.h"

namespace app {

// Each test gets its own device folder, cloud and application, and begins when the button for a
// new project can be used. Requests are noted in asked; a test can have some of them answered in
// the server's place through Answer and look up the deletions with Deleted.
class SelectorTest : public testing::Test {
protected:
    SelectorTest() {
        application = std::make_unique<headless::Application>([] {}, folder.path / "device");
        application->network.home = service.address;
        application->network.intercept = [this](const engine::HttpRequest& request) {
            // Keeps the verb and what follows "api/", so a deletion at api/projects/7 is noted as
            // "DELETE projects/7".
            asked.push_back(request.verb + " " + request.url.substr(request.url.find("api/") + 4));
            std::pair<size_t, std::optional<engine::HttpAnswer>> fitting;
            for (const auto& [part, answer] : answers) {
                // Compared with the verb as well, so a part may name it. Only a longer part
                // replaces the one found before.
                if (part.size() > fitting.first && asked.back().find(part) != std::string::npos)
                    fitting = {part.size(), answer};
            }
            // Empty if no part fits; the request then isn't answered here.
            return fitting.second;
        };
        CredentialsData{"demo@zelmora.local", "zelmora-demo"}.Remember();
        Session::CleanCredential();
        Start();
        user = std::make_unique<headless::Robot>(*application);
        WaitFor([this] { return user->CanUse("Nuevo proyecto"); });
    }

    void WaitFor(const std::function<bool()>& condition) { EXPECT_TRUE(application->Until(condition, 30)); }
    void WaitForList() {
        WaitFor([] { return !Loading::isCovering; });
        application->Frames(2);
    }
    void Answer(const std::string& part, int status, const std::string& body = "") {
        answers[part] = TestNetwork::Answer(status, body);
    }
    // Of the tiles, from the first one on.
    static std::vector<std::string> Names() {
        std::vector<std::string> names;
        // The size of "Abrir" is 6 with its closing zero, which makes up for the space: "Abrir
        // Casa" gives "Casa". This needs the Spanish texts.
        for (const auto* tile : engine::Scene::FindAll<ThumbnailTile>())
            names.push_back(tile->Owner().GetBelow<engine::Button>()->Name().substr(sizeof("Abrir")));
        return names;
    }
    std::vector<std::string> Deleted() const {
        std::vector<std::string> all;
        // Looks for the verb at the very beginning, so a path that contains the word doesn't
        // count.
        std::copy_if(asked.begin(), asked.end(), std::back_inserter(all),
                     [](const std::string& one) { return one.rfind("DELETE", 0) == 0; });
        return all;
    }

    // Members are destroyed from the last to the first. The application goes before the lists that
    // its intercept function uses, and before the cloud and the folder.
    headless::TestFolder folder;
    cloud::TestCloud service;
    // In the server's place, by a part of the request: the longest that fits.
    std::map<std::string, engine::HttpAnswer> answers;
    std::vector<std::string> asked;
    std::unique_ptr<headless::Application> application;
    std::unique_ptr<headless::Robot> user;
};

}  // namespace app
