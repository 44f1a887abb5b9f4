# A module is a folder below src/ with a library of its own.
#
#   module(web USES shell LIBRARIES PkgConfig::CURL [FOLDERS path…])
#
# Its headers are included as "web/WebClientManager.h", and only by modules that use it, directly or
# through another: each module has an include root of its own in the build folder, so the compiler
# refuses an include that the order of the modules forbids.
set(WARNINGS -Wall -Wextra -Wpedantic -Werror -Wno-invalid-offsetof -Wno-gnu-zero-variadic-macro-arguments
             -Wno-missing-field-initializers)

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
  set(CMAKE_C_COMPILER_LAUNCHER ${CCACHE})
endif()

# The warnings and the precompiled header that all of the project's own code is built with.
function(our_sources target)
  target_compile_options(${target} PRIVATE ${WARNINGS} -Xclang -fno-pch-timestamp)
  target_include_directories(${target} PRIVATE ${PROJECT_SOURCE_DIR}/cmake)
  target_precompile_headers(${target} PRIVATE <Precompiled.h>)
endfunction()

# The application's sources nearly all include these, which takes a fifth of their time to compile.
function(precompile_base target)
  target_precompile_headers(${target} PRIVATE <engine/core/Event.h> <engine/core/Log.h> <engine/core/Tasks.h>
                            <engine/core/World.h> <engine/data/Fields.h> <engine/data/Guid.h> <engine/data/DateTime.h>)
endfunction()

function(module name)
  cmake_parse_arguments(ARG "" "" "FOLDERS;USES;LIBRARIES" ${ARGN})
  if(NOT ARG_FOLDERS)
    set(ARG_FOLDERS ${name})
  endif()
  set(root ${PROJECT_BINARY_DIR}/include/${name})
  file(REMOVE_RECURSE ${root})
  set(sources "")
  foreach(folder IN LISTS ARG_FOLDERS)
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${folder}/*.cpp)
    list(APPEND sources ${found})
    get_filename_component(parent ${root}/${folder} DIRECTORY)
    file(MAKE_DIRECTORY ${parent})
    file(CREATE_LINK ${PROJECT_SOURCE_DIR}/src/${folder} ${root}/${folder} SYMBOLIC)
  endforeach()
  set_property(GLOBAL APPEND PROPERTY ALL_MODULES ${name})

  # A module without sources still passes on its headers and those of the modules that it uses.
  if(NOT sources)
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${root})
    target_link_libraries(${name} INTERFACE ${ARG_USES})
    set_property(TARGET ${name} PROPERTY MODULE_USES ${ARG_USES})
    return()
  endif()

  # Object libraries: a static one would drop the sources that only register a component class.
  add_library(${name} OBJECT ${sources})
  target_include_directories(${name} PUBLIC ${root})
  our_sources(${name})
  if(NOT name MATCHES "^(base|engine)$")
    precompile_base(${name})
  endif()
  target_link_libraries(${name} PUBLIC ${ARG_USES} PRIVATE ${ARG_LIBRARIES})
  set_property(TARGET ${name} PROPERTY MODULE_USES ${ARG_USES})
endfunction()

# A library of Libraries.cmake whose headers only one folder of a module may include.
function(folder_library module folder library)
  file(GLOB sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${folder}/*.cpp)
  list(TRANSFORM ${library}_INCLUDE_DIRS PREPEND -isystem OUTPUT_VARIABLE options)
  set_property(SOURCE ${sources} APPEND PROPERTY COMPILE_OPTIONS ${options})
  target_link_libraries(${module} PRIVATE ${${library}_LINK_LIBRARIES})
endfunction()

# Every module that the given ones use, themselves included.
function(modules_below result)
  set(found "")
  set(open ${ARGN})
  while(open)
    list(POP_FRONT open next)
    if(NOT next IN_LIST found)
      list(APPEND found ${next})
      get_target_property(uses ${next} MODULE_USES)
      if(uses)
        list(APPEND open ${uses})
      endif()
    endif()
  endwhile()
  set(${result} ${found} PARENT_SCOPE)
endfunction()

# program(NAME SOURCES a.cpp… USES module… LIBRARIES …): an executable with all it needs of src/.
function(program name)
  cmake_parse_arguments(ARG "" "" "SOURCES;USES;LIBRARIES" ${ARGN})
  add_executable(${name} ${ARG_SOURCES})
  our_sources(${name})
  modules_below(modules ${ARG_USES})
  target_link_libraries(${name} PRIVATE ${modules} ${ARG_LIBRARIES})
  set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
endfunction()
