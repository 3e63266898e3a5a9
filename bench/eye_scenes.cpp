// A home at several moments, as the display draws it and as photographs are ordered of it:
//     eye_scenes FOLDER
// The folder has the home's "recipe.json", as in content/projects/, and "moments.json". It lists them, each
// with a "name", "light", "sky" and "renders" like those in content/accounts/, and whether it "isFromAbove",
// which all after it are, too. The folder gets the shop's files, the orders, and for each moment what the
// display is told since the one before.
#include <fstream>

#include "cloud/rendering/demo/demo_home.h"
#include "engine/graphics/draw_commands.h"

namespace {

using Json = nlohmann::ordered_json;
using std::filesystem::path;
namespace draw = engine::draw;

// What a display is told, as a page can read it later: the number of words, these, then the arrays that they
// refer to. An array's address is its place in the file.
class Recorder {
public:
    void Record(std::span<const uint32_t> told) {
        while (!told.empty()) told = told.subspan(1 + KeepCommand(told.front(), told.subspan(1).data()));
    }

    void Write(const path& name) {
        for (const size_t place : addresses) words[place] += static_cast<uint32_t>(4 * (1 + words.size()));
        std::ofstream file(name, std::ios::binary);
        const auto count = static_cast<uint32_t>(words.size());
        file.write(reinterpret_cast<const char*>(&count), 4);
        file.write(reinterpret_cast<const char*>(words.data()), std::ssize(words) * 4);
        file.write(arrays.data(), std::ssize(arrays));
        *this = {};
    }

private:
    // Answers how many words it has.
    size_t KeepCommand(uint32_t code, const uint32_t* told) {
        switch (code) {
            case draw::Remove::CODE:
                return Keep<draw::Remove>(told);
            case draw::TextureFromFile::CODE:
                return Keep(told, &draw::TextureFromFile::file);
            case draw::TextureFromPixels::CODE:
                return Keep(told, &draw::TextureFromPixels::pixels);
            case draw::TextureFromBlocks::CODE:
                return Keep(told, &draw::TextureFromBlocks::blocks);
            case draw::Material::CODE:
                return Keep<draw::Material>(told);
            case draw::Mesh::CODE:
                return Keep(told, &draw::Mesh::vertices, &draw::Mesh::normals, &draw::Mesh::uv,
                            &draw::Mesh::colors);
            case draw::MeshPart::CODE:
                return Keep(told, &draw::MeshPart::triangles);
            case draw::Place::CODE:
                return Keep<draw::Place>(told);
            case draw::Show::CODE:
                return Keep<draw::Show>(told);
            case draw::Surface::CODE:
                return Keep(told, &draw::Surface::materials);
            case draw::Camera::CODE:
                return Keep<draw::Camera>(told);
            case draw::Light::CODE:
                return Keep<draw::Light>(told);
            case draw::Probe::CODE:
                return Keep<draw::Probe>(told);
            case draw::Line::CODE:
                return Keep(told, &draw::Line::points);
            case draw::Label::CODE:
                return Keep(told, &draw::Label::text);
            case draw::Outline::CODE:
                return Keep(told, &draw::Outline::surfaces);
            case draw::Environment::CODE:
                return Keep<draw::Environment>(told);
            default:
                throw std::logic_error("The display has a command that this doesn't know");
        }
    }

    template <class Command, class... T>
    size_t Keep(const uint32_t* told, draw::List<T> Command::*... lists) {
        Command command;
        std::memcpy(static_cast<void*>(&command), told, sizeof command);
        words.push_back(Command::CODE);
        (KeepArray(command, command.*lists), ...);
        const auto* changed = reinterpret_cast<const uint32_t*>(&command);
        words.insert(words.end(), changed, changed + sizeof command / 4);
        return sizeof command / 4;
    }

    template <class Command, class T>
    void KeepArray(Command& command, draw::List<T>& list) {
        const auto* first = reinterpret_cast<const char*>(list.low | uint64_t{list.high} << 32);
        addresses.push_back(words.size() +
                            static_cast<size_t>(&list.low - reinterpret_cast<uint32_t*>(&command)));
        list.low = static_cast<uint32_t>(arrays.size());
        list.high = 0;
        if (list.count > 0) arrays.insert(arrays.end(), first, first + list.count * sizeof(T));
        arrays.resize((arrays.size() + 3) / 4 * 4);
    }

    std::vector<uint32_t> words;
    std::vector<size_t> addresses;  // their places among the words
    std::vector<char> arrays;
};

}  // namespace

int main(int count, char** arguments) {
    if (count != 2) return 2;
    const path folder = arguments[1];
    std::ifstream moments(folder / "moments.json");
    Recorder recorder;
    cloud::rendering::DemoHome home([&](const auto& told) { recorder.Record(told.Words()); },
                                    folder / "recipe.json");
    for (const Json& moment : Json::parse(moments)) {
        if (moment.at("isFromAbove")) home.LookFromAbove();
        home.WaitFor(moment.at("light"), moment.at("sky"));
        recorder.Write(folder / (moment.at("name").get<std::string>() + ".scene"));
        for (const Json& render : moment.at("renders")) {
            const path order = folder / render.at("_id").get<std::string>();
            std::filesystem::create_directories(order);
            std::ofstream(order / "scene.json") << home.Describe(render);
        }
    }
    std::filesystem::copy(home.data.path, folder / "shop", std::filesystem::copy_options::recursive);
}
