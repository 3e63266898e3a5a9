# zelmora_floor(<name> <folder> <folders it may know> <libraries…>) makes a library of a folder of app/ and all below it.
# The build fails where a file includes one of another folder.
function(zelmora_floor name folder known)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    list(FILTER sources EXCLUDE REGEX "_test\\.cpp$")
    file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${folder}/*.h)
    set(checked ${CMAKE_CURRENT_BINARY_DIR}/${folder}.checked)
    list(JOIN known "|" known)
    add_custom_command(
        OUTPUT ${checked}
        COMMAND ${CMAKE_COMMAND} -DFOLDER=${CMAKE_CURRENT_SOURCE_DIR}/${folder} -DKNOWN=${known} -DOUTPUT=${checked}
            -P ${PROJECT_SOURCE_DIR}/cmake/check_floor.cmake
        DEPENDS ${sources} ${headers} ${PROJECT_SOURCE_DIR}/cmake/check_floor.cmake
        COMMENT "Checking what ${folder} knows"
        VERBATIM)
    add_library(${name} STATIC ${sources} ${checked})
    set_property(TARGET ${name} PROPERTY OPTIMIZE_DEPENDENCIES ON)  # floors needn't wait for one another
    target_link_libraries(${name} PUBLIC ${ARGN})
endfunction()
