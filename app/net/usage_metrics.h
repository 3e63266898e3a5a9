// Tells the service what people do with the application, where the edition wants to know it.
#pragma once

#include <string>
#include <vector>

namespace app {

class UsageMetrics {
public:
    using Text = const std::string&;

    static constexpr const char* NO_PROJECT = "Auto Guardado";  // the id of what was never stored
    static constexpr const char* NO_PRICE = "N/D";

    struct BudgetLine {
        std::string reference, category;
        int quantity = 1;
        bool hasPrice = true;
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
    static void DeleteProject(Text projectId);
    static void Logout();  // also when the page is put away or closed
    static void AddObject(Text projectId, Text reference, Text category, Text name, Text price);
    static void DeleteObject(Text projectId, Text reference, Text price);
};

}  // namespace app
