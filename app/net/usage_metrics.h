// Tells the service what people do with the application, where the edition wants to know it.
#pragma once

#include <string>
#include <vector>

namespace app {

class UsageMetrics {
public:
    static constexpr const char* NO_PROJECT = "Auto Guardado";  // the id of what was never stored
    static constexpr const char* NO_PRICE = "N/D";

    struct BudgetLine {
        std::string reference, category;
        int quantity = 1;
    };
    struct Project {
        std::string id;
        int64_t size = 0;  // of all its files, in bytes
        float totalPrice = 0;
        std::vector<BudgetLine> budget;
    };

    static bool AreWanted();  // else nothing is sent
    static void CreateProject(bool fromTemplate);
    static void OpenProject(const Project& project);
    static void SaveProject(const Project& project);
    static void DeleteProject(const std::string& projectId);
    static void Logout();  // also when the page is put away or closed
    static void AddObject(const std::string& projectId, const std::string& reference,
                          const std::string& category, const std::string& name, const std::string& price);
    static void DeleteObject(const std::string& projectId, const std::string& reference,
                             const std::string& price);
};

}  // namespace app
