// Takes one picture and ends: cloud-renderer --data DIR --content DIR FOLDER. The README tells what lies in
// the folder.
#include <iostream>
#include <string_view>

#include "cloud/rendering/worker.h"

// The last line of each failure is what people read, the lines before it are the operator's.
int main(int count, char** arguments) {
    if (count != 6 || std::string_view(arguments[1]) != "--data" ||
        std::string_view(arguments[3]) != "--content") {
        std::cerr << "Usage: cloud-renderer --data DIR --content DIR FOLDER\n";
        return 2;
    }
    try {
        cloud::rendering::CloudShop shop(arguments[2], arguments[4]);
        cloud::rendering::CarryOut(arguments[5], shop,
                                   [](const std::string& line) { std::cout << line << std::endl; });
        return 0;
    } catch (const cloud::rendering::Refusal& refusal) {
        std::cerr << refusal.what() << "\n";
    } catch (const nlohmann::json::exception& error) {
        std::cerr << error.what() << "\nThe description of the home is damaged\n";
    } catch (const std::bad_alloc&) {
        std::cerr << "The picture needs more memory than there is\n";
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\nThe picture couldn't be made\n";
    }
    return 1;
}
