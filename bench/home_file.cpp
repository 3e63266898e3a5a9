// Writes a project file for the benchmarks in the browser: home_file <homes> <file>. Says how many objects it
// has.
#include <fstream>
#include <iostream>

#include "bench/demo_homes.h"
#include "engine/io/object_graph.h"

int main(int count, char** arguments) {
    if (count != 3) return 2;
    const DemoHomes homes(std::stoi(arguments[1]));
    const engine::Bytes file = engine::WriteGraph(homes.project);
    std::ofstream(arguments[2], std::ios::binary)
        .write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
    std::cout << homes.objects << "\n";
}
