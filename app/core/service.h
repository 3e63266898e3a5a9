// Services that are no scene components: made on first use and kept for the run.
#pragma once

#include <memory>

#include "engine/object/scene.h"

namespace app {

// class DataProvider : public Service<DataProvider> { … };   DataProvider::Instance().FurnitureList();
// A service hears events like a component does. The next run of the application, in a test, gets a fresh one.
template <class T>
class Service : public engine::Object {
public:
    static T& Instance() {
        if (!instance || run != engine::Scene::Number()) {
            instance.reset();  // the old one has left before the new one comes
            run = engine::Scene::Number();
            instance = std::make_unique<T>();
        }
        return *instance;
    }

private:
    static inline std::unique_ptr<T> instance;
    static inline uint64_t run = 0;
};

}  // namespace app
