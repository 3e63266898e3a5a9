#include <random>

#include "app/commands/job_manager.h"
#include "app/commands/objects/entity_removal_job_command.h"
#include "app/commands/objects/object_3d_installation_job_command.h"
#include "app/commands/objects/object_3d_transformation_job_command.h"
#include "app/scene/objects/object_3d_entity.h"
#include "app/scene/test_products.h"

namespace app::test {
namespace {

using engine::Quaternion;
using engine::Vector3;

class FurnitureEditsTest : public ProductsTest {
protected:
    // What stands in the home, from left to right.
    static std::vector<std::string> Furniture() {
        std::vector<std::string> furniture;
        for (const Object3dEntity* one : Entities(Home::Scene().GetAssets())) {
            const Vector3 place = one->Pose().Position();
            furniture.push_back(fmt::format("{} at {:.2f}, {:.2f}, turned {:.0f}", one->m_objectJson->_id,
                                            place.x, place.z, one->Pose().EulerAngles().y));
        }
        std::sort(furniture.begin(), furniture.end());
        return furniture;
    }
    Vector3 AnyPlace() { return {Any(60) * 0.1f, 0, Any(40) * 0.1f}; }
    float Any(int count) { return static_cast<float>(random() % static_cast<unsigned>(count)); }

    void Edit() {
        const auto all = Entities(Home::Scene().GetAssets());
        JobCommand command;
        if (all.size() < 3 || random() % 3 == 0) {
            command = std::make_shared<Object3dInstallationJobCommand>(AnyPlace(), product);
        } else if (Object3dEntity& one = *all[random() % all.size()]; random() % 2) {
            command = std::make_shared<EntityRemovalJobCommand>(one);
        } else {
            const ObjectPose pose{AnyPlace(), Quaternion::Euler(0, Any(360), 0)};
            command = std::make_shared<Object3dTransformationJobCommand>(one, ObjectPose::Of(one), pose);
        }
        JobManager::Instance()->AddJob(std::move(command));
    }

    std::mt19937 random{7};
    std::shared_ptr<ObjectJson> product = AddProduct("table", {"objeto"});
};

TEST_F(FurnitureEditsTest, AnyOrderOfUndoAndRedoGivesBackWhatWas) {
    ConfigurationSettings built = CustomZelmoraSettings::Instance().GetValue();
    built.zelmoraGlobalSettings.metrics = false;
    CustomZelmoraSettings::Instance().SetValue(built);
    home.Rectangle(0, 0, 6, 4);
    const auto jobs = JobManager::Instance();
    std::vector<std::vector<std::string>> states{Furniture()};  // after each edit
    size_t now = 0;
    for (int i = 0; i < 400; ++i) {
        const auto choice = random() % 3;
        if (choice == 0 && !jobs->GetUndoActions().empty()) {
            jobs->UndoJob();
            --now;
        } else if (choice == 1 && !jobs->GetRedoActions().empty()) {
            jobs->RedoJob();
            ++now;
        } else {
            Edit();
            states.resize(++now);
            states.push_back(Furniture());
        }
        ASSERT_EQ(Furniture(), states[now]) << "edit " << i;
        home.application.Frames(15);  // what has left the history is let go of, one a frame
    }
}

}  // namespace
}  // namespace app::test
