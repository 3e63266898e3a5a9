// A small home to be edited, and what is stored of it.
#pragma once

#include "app/commands/job_manager.h"
#include "app/commands/walls/wall_straightening_job_command.h"
#include "app/home/test_products.h"
#include "engine/io/json.h"
#include "engine/io/record_json.h"

namespace app::test {

// A room of five corners with a neighbour to its right, in which there is a small room.
class EditsTest : public ProductsTest {
protected:
    EditsTest() {
        Hang(AddProduct("door", {"puerta"}), WallOf(room, 3), {8, 0, 0.8f});
        Hang(AddProduct("window", {"ventana"}), WallOf(room, 0), {0, 0.9f, 1});
        Hang(AddProduct("high window", {"ventana"}), WallOf(room, 1), {4, 0.9f, 6});
        Hang(AddProduct("picture", {"cuadros"}), WallOf(room, 1), {1, 1, 5.95f});
        Hang(AddProduct("other door", {"puerta"}), WallOf(neighbour, 0), {8, 0, 3.2f});
    }

    // What is stored of the home. The order of rooms and of objects means nothing, nor do the last digits of
    // what has been turned; ids are new each time. Mouldings that follow a floor or ceiling needn't name it.
    static std::string Record() {
        engine::Json rooms = engine::Json::array();
        for (Location& one : Home::Scene().GetLocations())
            rooms.push_back(
                engine::Json::parse(engine::WriteJson(static_cast<LocationData&>(*one.GetData(false)))));
        return Tidy(std::move(rooms)).dump(1);
    }
    static engine::Json Tidy(engine::Json value) {
        if (value.is_number_float()) return std::round(value.get<double>() * 1e3) / 1e3 + 0.0;
        if (!value.is_structured()) return value;
        if (value.is_object()) value.erase("id");
        if (value.contains("automaticMaterial") && value["automaticMaterial"]) value.erase("idMaterial");
        for (auto& part : value) part = Tidy(std::move(part));
        const bool isOutline = value.is_array() && !value.empty() && value[0].contains("verticesData");
        if (value.is_array() && !isOutline) std::sort(value.begin(), value.end());
        return value;
    }

    void Do(JobCommand command) {
        JobManager::Instance()->AddJob(std::move(command));
        home.application.Frames(3);
    }
    void Undo() {
        JobManager::Instance()->UndoJob();
        home.application.Frames(3);
    }
    void Redo() {
        JobManager::Instance()->RedoJob();
        home.application.Frames(3);
    }
    // As a tap beside the home does.
    void Straighten() {
        WallStraighteningJobCommand::Run();
        home.application.Frames(3);
    }

    Location& room = home.Build({{0, 0, 0}, {0, 0, 6}, {5, 0, 6}, {8, 0, 4}, {8, 0, 0}});
    Location& neighbour = home.Rectangle(8, 0, 6, 4);
    Location& inside = home.Rectangle(10, 1, 2, 2);
};

}  // namespace app::test
