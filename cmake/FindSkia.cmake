# Finds Skia's headers and library and proves that they belong together: a small program draws a
# pixel and reads it back. Point to another Skia of the same milestone with
#   -DSKIA_INCLUDE_DIR=<folder that holds include/core> -DSKIA_LIBRARY=<shared library>

set(_cache "$ENV{XDG_CACHE_HOME}")
if(NOT _cache)
    set(_cache "$ENV{HOME}/.cache")
endif()

find_path(SKIA_INCLUDE_DIR include/core/SkCanvas.h HINTS "${_cache}/qor/skia-m103")
find_library(SKIA_LIBRARY skia HINTS "${_cache}/qor/skia-m103")

include(FindPackageHandleStandardArgs)
find_package_handle_standard_args(Skia REQUIRED_VARS SKIA_INCLUDE_DIR SKIA_LIBRARY
    REASON_FAILURE_MESSAGE "run tools/setup, or set SKIA_INCLUDE_DIR and SKIA_LIBRARY")

if(Skia_FOUND AND NOT TARGET Skia::Skia)
    get_filename_component(SKIA_LIBRARY_DIR "${SKIA_LIBRARY}" DIRECTORY)
    # These definitions adapt the headers to the library: its 32-bit pixels are blue, green, red,
    # alpha, and its classes lack what the headers add by default for graphics processors and, in a
    # debug build of the engine, for debugging.
    set(_definitions SK_R32_SHIFT=16 SK_SUPPORT_GPU=0 SK_ENABLE_SKSL SK_RELEASE)
    list(TRANSFORM _definitions PREPEND -D OUTPUT_VARIABLE _flags)
    add_library(Skia::Skia SHARED IMPORTED)
    set_target_properties(Skia::Skia PROPERTIES
        IMPORTED_LOCATION "${SKIA_LIBRARY}"
        IMPORTED_NO_SONAME TRUE
        INTERFACE_INCLUDE_DIRECTORIES "${SKIA_INCLUDE_DIR}"
        INTERFACE_COMPILE_DEFINITIONS "${_definitions}")

    # Runs the small program, unless it has succeeded before with these headers and this library.
    if(NOT SKIA_PROVEN STREQUAL "${SKIA_INCLUDE_DIR}:${SKIA_LIBRARY}")
        try_run(_ran _compiled "${CMAKE_BINARY_DIR}/skia-check"
            "${CMAKE_CURRENT_LIST_DIR}/skia_check.cpp"
            CMAKE_FLAGS
                "-DINCLUDE_DIRECTORIES=${SKIA_INCLUDE_DIR}"
                "-DCMAKE_BUILD_RPATH=${SKIA_LIBRARY_DIR}"
            COMPILE_DEFINITIONS ${_flags}
            LINK_LIBRARIES "${SKIA_LIBRARY}" "-Wl,-rpath,${SKIA_LIBRARY_DIR}"
            CXX_STANDARD 20
            COMPILE_OUTPUT_VARIABLE _compile_output
            RUN_OUTPUT_VARIABLE _run_output)
        if(NOT _compiled)
            message(FATAL_ERROR "Skia's headers in ${SKIA_INCLUDE_DIR} do not build against "
                "${SKIA_LIBRARY}:\n${_compile_output}")
        endif()
        if(NOT _ran EQUAL 0)
            message(FATAL_ERROR "Skia's headers in ${SKIA_INCLUDE_DIR} and ${SKIA_LIBRARY} do not "
                "belong together: a pixel drawn came back wrong.\n${_run_output}")
        endif()
        set(SKIA_PROVEN "${SKIA_INCLUDE_DIR}:${SKIA_LIBRARY}" CACHE INTERNAL "")
    endif()
endif()
