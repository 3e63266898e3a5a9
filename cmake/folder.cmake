# How every folder of C++ is built: its sources become one library, its *_test.cpp files one test program.

add_library(zelmora_settings INTERFACE)
target_include_directories(zelmora_settings INTERFACE ${PROJECT_SOURCE_DIR})
target_compile_definitions(zelmora_settings INTERFACE
    FMT_HEADER_ONLY GLM_FORCE_XYZW_ONLY BOOST_ALLOW_DEPRECATED_HEADERS)
target_compile_options(zelmora_settings INTERFACE -Wall -Wextra -Wpedantic -Werror
    # GCC 12 sees overlaps in "text" + std::to_string(…) that aren't there.
    $<$<CXX_COMPILER_ID:GNU>:-Wshadow=local> $<$<CXX_COMPILER_ID:GNU>:-Wno-restrict>)

if(EMSCRIPTEN)
    # The system's own include folder must not reach the web compiler, so only these libraries are linked in.
    set(HEADER_LIBRARIES ${PROJECT_BINARY_DIR}/header-libraries)
    file(MAKE_DIRECTORY ${HEADER_LIBRARIES})
    foreach(library glm boost nlohmann fmt stb tiny_obj_loader.h)
        file(CREATE_LINK /usr/include/${library} ${HEADER_LIBRARIES}/${library} SYMBOLIC)
    endforeach()
    target_include_directories(zelmora_settings SYSTEM INTERFACE ${HEADER_LIBRARIES})
    target_compile_options(zelmora_settings INTERFACE -fwasm-exceptions -Wno-deprecated-experimental-coroutine)
    target_link_options(zelmora_settings INTERFACE -fwasm-exceptions)
elseif(ZELMORA_SANITIZE)
    target_compile_options(zelmora_settings INTERFACE -fsanitize=address,undefined -fno-sanitize-recover=all
        $<$<CXX_COMPILER_ID:Clang>:-fno-sanitize=function>)  # Clang 14 can't build coroutines with it
    target_link_options(zelmora_settings INTERFACE -fsanitize=address,undefined)
endif()

# zelmora_folder(<name> [libraries…]) makes the library <name> and, natively, the program <name>_test.
function(zelmora_folder name)
    file(GLOB sources CONFIGURE_DEPENDS *.cpp)
    list(FILTER sources EXCLUDE REGEX "(_test|/main)\\.cpp$")
    add_library(${name} STATIC ${sources})
    target_link_libraries(${name} PUBLIC zelmora_settings ${ARGN})
    zelmora_tests(${name}_test *_test.cpp ${name})
endfunction()

# zelmora_tests(<name> <patterns> <libraries…>) makes a program of the files that match, if there are any.
function(zelmora_tests name patterns)
    file(GLOB tests CONFIGURE_DEPENDS ${patterns})
    if(tests AND NOT EMSCRIPTEN)
        find_package(GTest REQUIRED)
        include(GoogleTest)
        add_executable(${name} ${tests})
        target_link_libraries(${name} PRIVATE ${ARGN} GTest::gtest_main GTest::gmock)
        gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST)
    endif()
endfunction()
