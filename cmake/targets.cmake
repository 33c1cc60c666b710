# How a folder of sources becomes a library and a test program. Sources are found by name:
# `x.cpp` belongs to the library, `x_test.cpp` to its tests, and a new file needs no line here.

# The headers that nearly every source includes. They are compiled once for the libraries, and once
# for the tests.
add_library(qor_pch OBJECT cmake/pch.cpp)
target_link_libraries(qor_pch PUBLIC Skia::Skia)
target_precompile_headers(qor_pch PRIVATE cmake/pch.h)

add_library(qor_test_pch OBJECT cmake/pch.cpp)
target_link_libraries(qor_test_pch PUBLIC Skia::Skia GTest::gmock)
target_include_directories(qor_test_pch PRIVATE "${CMAKE_SOURCE_DIR}")
target_precompile_headers(qor_test_pch PRIVATE cmake/test_pch.h)

# What a virtual machine with -Xcheck:jni prints if a native makes a mistake. The program goes on
# then, so this text makes the test fail.
set(QOR_JNI_WARNINGS "WARNING in native method|WARNING: JNI local refs|Warning: Calling other JNI")

# The fixtures that tests of several libraries share, compiled once.
file(GLOB _fixtures CONFIGURE_DEPENDS "${CMAKE_SOURCE_DIR}/testing/*.cpp")
add_library(qor_fixtures OBJECT ${_fixtures})
target_include_directories(qor_fixtures PRIVATE "${CMAKE_SOURCE_DIR}")
target_link_libraries(qor_fixtures PUBLIC Skia::Skia GTest::gmock jni_headers)
target_precompile_headers(qor_fixtures REUSE_FROM qor_test_pch)
set_source_files_properties("${CMAKE_SOURCE_DIR}/testing/host_fixture.cpp" PROPERTIES
    COMPILE_DEFINITIONS
    "QOR_JVM=\"${JAVA_HOME}/lib/server/libjvm.so\";QOR_HOST_CLASSES=\"${CMAKE_BINARY_DIR}/host/classes\"")

# qor_tests(name library sources... [NATIVES] [NO_SKIA]): the test program <name>_tests.
function(qor_tests name library)
    cmake_parse_arguments(ARG "NATIVES;NO_SKIA" "" "" ${ARGN})
    add_executable(${name}_tests ${ARG_UNPARSED_ARGUMENTS})
    # The fixtures need qorcoreui_adapter_ide. This matches that library and all that use it.
    if(library MATCHES "^qor(coreui|animation|_ide|window)")
        target_link_libraries(${name}_tests PRIVATE qor_fixtures)
    endif()
    if(NOT ARG_NO_SKIA)
        target_precompile_headers(${name}_tests REUSE_FROM qor_test_pch)
        target_compile_options(${name}_tests PRIVATE -fPIC)  # like the precompiled header
    endif()
    target_link_libraries(${name}_tests PRIVATE ${library} GTest::gmock GTest::gtest_main)
    if(ARG_NATIVES)
        target_link_libraries(${name}_tests PRIVATE host_headers)
        add_dependencies(${name}_tests host_classes)
    endif()
    gtest_discover_tests(${name}_tests DISCOVERY_MODE PRE_TEST TEST_PREFIX "${name}."
        WORKING_DIRECTORY "${CMAKE_SOURCE_DIR}"
        PROPERTIES TIMEOUT 120 FAIL_REGULAR_EXPRESSION "${QOR_JNI_WARNINGS}")
endfunction()

# qor_library(name FOLDERS folder... LINK library... [OUTPUT_NAME name] [NATIVES] [NO_SKIA]
#             [TESTS_BY_FOLDER])
#   NATIVES: the library defines native methods, and includes the headers that javac writes.
#   TESTS_BY_FOLDER: each folder has its own test program, such as qor_text_tests for qor/text.
function(qor_library name)
    cmake_parse_arguments(ARG "NATIVES;NO_SKIA;TESTS_BY_FOLDER" "OUTPUT_NAME" "FOLDERS;LINK" ${ARGN})
    set(sources)
    foreach(folder ${ARG_FOLDERS})
        file(GLOB_RECURSE found CONFIGURE_DEPENDS "${CMAKE_SOURCE_DIR}/${folder}/*.cpp")
        list(APPEND sources ${found})
    endforeach()
    set(tests ${sources})
    list(FILTER tests INCLUDE REGEX "_test\\.cpp$")
    list(FILTER sources EXCLUDE REGEX "_test\\.cpp$")

    add_library(${name} SHARED ${sources} cmake/never_destroyed.cpp)
    target_link_options(${name} PRIVATE -Wl,-z,nodelete)  # its threads may run when the host unloads it
    # Without this, CMake would define <name>_EXPORTS. The precompiled header of qor_pch is built
    # without that, and suits only sources with the same definitions.
    set_target_properties(${name} PROPERTIES DEFINE_SYMBOL "")
    if(ARG_OUTPUT_NAME)
        set_target_properties(${name} PROPERTIES OUTPUT_NAME ${ARG_OUTPUT_NAME})
    endif()
    install(TARGETS ${name} RUNTIME_DEPENDENCY_SET engine DESTINATION .)
    target_include_directories(${name} PUBLIC "${CMAKE_SOURCE_DIR}")
    target_link_libraries(${name} PUBLIC ${ARG_LINK} jni_headers)
    if(NOT ARG_NO_SKIA)
        target_link_libraries(${name} PUBLIC Skia::Skia)
        target_precompile_headers(${name} REUSE_FROM qor_pch)
    endif()
    if(ARG_NATIVES)
        target_link_libraries(${name} PRIVATE host_headers)
        add_dependencies(${name} host_classes)
    endif()

    # Passes on these two options to the test programs.
    set(options)
    foreach(option NATIVES NO_SKIA)
        if(ARG_${option})
            list(APPEND options ${option})
        endif()
    endforeach()
    # Collects the sources of each test program in <program>_sources.
    set(programs)
    foreach(test ${tests})
        set(program ${name})
        if(ARG_TESTS_BY_FOLDER)
            file(RELATIVE_PATH path "${CMAKE_SOURCE_DIR}" "${test}")
            string(REGEX REPLACE "^([^/]+)/([^/]+)/.*" "\\1_\\2" program "${path}")
        endif()
        list(APPEND programs ${program})
        list(APPEND ${program}_sources "${test}")
    endforeach()
    list(REMOVE_DUPLICATES programs)
    foreach(program ${programs})
        qor_tests(${program} ${name} ${${program}_sources} ${options})
    endforeach()
endfunction()

# qor_java(target folder output [CLASS_PATH path]): compiles a folder of Java sources that use the host
# classes.
function(qor_java target folder output)
    cmake_parse_arguments(ARG "" "CLASS_PATH" "" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS "${CMAKE_CURRENT_SOURCE_DIR}/${folder}/*.java")
    string(JOIN ":" class_path "${CMAKE_BINARY_DIR}/host/classes" ${ARG_CLASS_PATH})
    add_custom_command(
        OUTPUT "${output}.stamp"
        COMMAND "${CMAKE_COMMAND}" -E rm -rf "${output}"
        COMMAND ${QOR_JAVAC} -d "${output}" -cp "${class_path}" ${sources}
        COMMAND "${CMAKE_COMMAND}" -E touch "${output}.stamp"
        DEPENDS ${sources} "${CMAKE_BINARY_DIR}/host/classes.stamp" host_classes
        COMMENT "Compiling ${target}"
        VERBATIM)
    add_custom_target(${target} ALL DEPENDS "${output}.stamp")
endfunction()
