# How floors and rooms become libraries. A room, that is a folder, is compiled as one unit, and the usual
# headers are read once for all: most of the time of a small file goes into what it includes.

# add_precompiled(NAME [HEADER...]): the standard library's headers and these, for `add_rooms`.
function(add_precompiled name)
  file(CONFIGURE OUTPUT ${name}.cpp CONTENT "")
  add_library(${name} OBJECT ${CMAKE_CURRENT_BINARY_DIR}/${name}.cpp)
  target_precompile_headers(${name} PRIVATE <algorithm> <array> <chrono> <cmath> <deque> <filesystem> <functional>
    <map> <memory> <optional> <ranges> <set> <span> <sstream> <string> <unordered_map> <variant> <vector> ${ARGN})
endfunction()
add_precompiled(standard_headers)

# The same with what nearly every file above the tables includes.
function(add_game_precompiled name)
  add_precompiled(${name} <engine/armature/Armature.h> <engine/base/Errors.h> <engine/data/Value.h>
    <engine/scene/Actions.h> <engine/widget/Widgets.h> <src/tables/Tables.h> ${ARGN})
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR} ${PROJECT_BINARY_DIR}/generated)
  add_dependencies(${name} rows)
endfunction()

# add_rooms(TARGET FOLDER PRECOMPILED): all sources below the folder, but for a program's main.cpp.
function(add_rooms target folder precompiled)
  # Emacs puts a link called ".#Name.cpp" beside what it has open.
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} ${folder}/[!.]*.cpp)
  list(FILTER sources EXCLUDE REGEX "(^|/)main.cpp$")
  target_sources(${target} PRIVATE ${sources})
  if(WHOLE_ROOMS)
    foreach(source ${sources})
      cmake_path(GET source PARENT_PATH room)
      string(MAKE_C_IDENTIFIER "${room}" room)
      set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${room})
    endforeach()
    set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
  endif()
  # The engine has flags of its own.
  if(NOT target STREQUAL engine)
    target_precompile_headers(${target} REUSE_FROM ${precompiled})
  endif()
endfunction()

# One library a floor, which links the floors below it. An include that reaches upwards stops the build, even
# when it would link because the program has the upper floor too.
function(add_floor name folder precompiled)
  add_library(${name} STATIC)
  add_rooms(${name} ${folder} ${precompiled})
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC ${ARGN})

  set(visible ${folder})
  foreach(below ${ARGN})
    get_property(more GLOBAL PROPERTY visible_from_${below})
    list(APPEND visible ${more})
  endforeach()
  list(REMOVE_DUPLICATES visible)
  set_property(GLOBAL PROPERTY visible_from_${name} ${visible})
  list(JOIN visible "|" allowed)
  list(JOIN visible ", " named)
  add_custom_command(TARGET ${name} PRE_LINK WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} VERBATIM COMMAND sh -c "\
    if grep -rnE '^#include \"(src|practice|tests)/' ${folder} | grep -vE '\"(${allowed})/'; \
    then echo '${folder} may only include ${named}.'; exit 1; fi")
endfunction()

# order_rooms(FLOOR FOLDER ROOM...): all rooms of the folder. Each may use only those named before it.
function(order_rooms floor folder)
  add_custom_command(TARGET ${floor} PRE_LINK WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} VERBATIM
    COMMAND tools/order_rooms ${folder} ${ARGN})
endfunction()
