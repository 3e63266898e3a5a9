// Another window of the same person, for tests: it needs no application, and has a sign-in of its own.
#pragma once

#include <bitset>
#include <cmath>
#include <string>
#include <vector>

#include "app/home/records/scene_entity_data.h"
#include "app/home/rooms/location_data_builder.h"
#include "app/net/api_calls.h"
#include "app/projects/project_file.h"
#include "cloud/server.h"
#include "engine/io/json.h"
#include "headless/network.h"

namespace app {

// Each room stands in a place of its own, which is its number.
using RoomNumbers = std::bitset<64>;
constexpr float APART = 10;  // metres

inline std::vector<engine::Vector3> Outline(size_t room) {
    const float x = APART * static_cast<float>(room);
    return {{x, 0, 3}, {x + 4, 0, 3}, {x + 4, 0, 0}, {x, 0, 0}};
}
inline size_t NumberAt(engine::Vector3 place) {
    return static_cast<size_t>(std::lround(place.x / APART));
}
inline RoomNumbers RoomsOf(const engine::Bytes& file) {
    RoomNumbers rooms;
    const auto home = ReadProjectFile(file);
    for (size_t i = 0; home && i < home.value->locationData.size(); ++i)
        rooms.set(NumberAt(home.value->locationData[i]->GetFirstWall()->GetInitialVertex()));
    return rooms;
}

struct Project {
    std::string id, name;
    RoomNumbers rooms;
};

class OtherWindow {
public:
    explicit OtherWindow(const std::string& home) {
        network.home = home;
        const cloud::Options owner;
        const engine::Http::Fields form{
            {"email", owner.demoEmail}, {"password", owner.demoPassword}, {"sessionDuration", "18000"}};
        const auto answer = Ask(engine::Http::Form("POST", ApiAddress("auth/signin"), form));
        token = engine::ParseJson(TextOf(answer)).value["signinBody"]["token"];
    }
    std::vector<Project> Projects() {
        std::vector<Project> projects;
        const auto list = Ask(engine::Http::Get(ApiAddress("assets?typeFilter=scenelow")));
        for (const auto& one : engine::ParseJson(TextOf(list)).value)
            projects.push_back({one["_id"], one["name"], RoomsOf(FileOf(one["_id"]))});
        return projects;
    }
    void AddRoom(const std::string& id, size_t room) {
        const auto home = ReadProjectFile(FileOf(id)).value;
        home->locationData.push_back(LocationDataBuilder::CreateLocationData(Outline(room)));
        const auto record = Ask(ChangeOfAsset(id, {{"file", "scenefile"}}));
        Ask(PostOfBytes(engine::ParseJson(TextOf(record)).value["fileUrl"], WriteProjectFile(home)));
    }
    void Delete(const std::string& id) { Ask({.verb = "DELETE", .url = ApiAddress("assets/" + id)}); }
    engine::Bytes Ask(engine::HttpRequest request) {
        std::erase_if(request.headers, [](const auto& header) { return header.first == "token"; });
        request.headers.emplace_back("token", token);
        engine::Bytes body;
        network.Send(request, [&](const engine::HttpAnswer& answer) { body = answer.body; }, {});
        network.Deliver();
        return body;
    }

private:
    engine::Bytes FileOf(const std::string& id) {
        return Ask(engine::Http::Get(ApiAddress("assets/" + id + "/file")));
    }

    headless::Network network;
    std::string token;
};

}  // namespace app
