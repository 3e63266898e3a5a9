# zelmora_embed(<target> <NAME> <file>) builds a file into a library, as app::embedded::NAME in "embedded/NAME.h".
function(zelmora_embed target name file)
    set(folder ${CMAKE_CURRENT_BINARY_DIR}/embedded)
    file(CONFIGURE OUTPUT ${folder}/${name}.h @ONLY CONTENT "#pragma once
#include <string_view>
namespace app::embedded {
extern const std::string_view ${name};
}
")
    add_custom_command(
        OUTPUT ${folder}/${name}.cpp
        COMMAND ${CMAKE_COMMAND} -DFILE=${file} -DNAME=${name} -DOUTPUT=${folder}/${name}.cpp
            -P ${PROJECT_SOURCE_DIR}/cmake/embed_file.cmake
        DEPENDS ${file} ${PROJECT_SOURCE_DIR}/cmake/embed_file.cmake)
    target_sources(${target} PRIVATE ${folder}/${name}.cpp)
    target_include_directories(${target} PUBLIC ${CMAKE_CURRENT_BINARY_DIR})
endfunction()
