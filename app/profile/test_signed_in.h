// The whole application with somebody signed in, against the real local cloud.
#pragma once

#include <gtest/gtest.h>

#include "app/application.h"
#include "app/core/session.h"
#include "app/net/accounts/credentials.h"
#include "app/net/test_client.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/loading.h"
#include "cloud/test_cloud.h"
#include "engine/io/http.h"
#include "headless/robot.h"

namespace app {

class SignedInTest : public testing::Test {
protected:
    // With other settings than the cloud's own.
    explicit SignedInTest(const std::string& settings = {}) {
        application = std::make_unique<headless::Application>([] {}, folder.path / "device");
        application->network.home = service.address;
        application->network.intercept = [this, settings](const engine::HttpRequest& request) {
            if (!settings.empty() && request.url.ends_with("appConfig/appSetting"))
                return std::optional(TestNetwork::Answer(200, settings));
            const bool isBroken = !broken.empty() && request.url.find(broken) != std::string::npos;
            return isBroken ? std::optional(TestNetwork::Answer(500, "")) : std::nullopt;
        };
        CredentialsData{"demo@zelmora.local", "zelmora-demo"}.Remember();
        Session::CleanCredential();
        Start();
        user = std::make_unique<headless::Robot>(*application);
        WaitForProjects();
    }

    void WaitFor(const std::function<bool()>& condition) { EXPECT_TRUE(application->Until(condition, 30)); }
    void WaitForProjects() {
        WaitFor([this] { return user->CanUse("Nuevo proyecto") && !Loading::isCovering; });
    }
    void FillIn(const std::string& name) {
        user->Type("Nombre", name);
        user->Type("Apellidos", "Ríos-García");
        user->Type("Teléfono", "600 123 456");
        user->Type("Dirección", "C/ Mayor, 3");
        user->Type("Código postal", "28013");
        user->Type("Ciudad", "Madrid");
        user->Choose("Provincia", "Madrid");
    }
    // Somebody new takes over the device.
    void SignInAsEva() {
        const auto registered = engine::Http::Form("POST", service.address + "/site/v_registerpre.php",
                                                   {{"email", "eva@zelmora.local"},
                                                    {"name", "Eva"},
                                                    {"lastname", "Sanz"},
                                                    {"password", "correcthorse"},
                                                    {"client", cloud::Options().registrationKey}});
        bool isThere = false;
        engine::Http::Send(registered,
                           [&](const engine::HttpAnswer& answer) { isThere = answer.status == 200; });
        WaitFor([&] { return isThere; });
        SignIn("eva@zelmora.local", "correcthorse");
    }
    void SignIn(const std::string& email, const std::string& password) {
        Session::CleanCredential();
        UIEvents::Trigger_PopupOpen(PopupType::LOGIN, "", "", {"Entrar"});
        application->Frames(2);
        user->Type("E-mail", email);
        user->Type("Contraseña", password);
        user->Tap("Entrar");
        WaitForProjects();
    }

    headless::TestFolder folder;
    cloud::TestCloud service;
    std::string broken;  // a part of the addresses that fail
    std::unique_ptr<headless::Application> application;
    std::unique_ptr<headless::Robot> user;
};

}  // namespace app
