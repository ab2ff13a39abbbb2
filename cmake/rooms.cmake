# The folders of the house are libraries; their sources are found by pattern, so that nobody edits a list of files.

# Precompiles a header for the target, and for others that then reuse it.
function(precompile target header)
  target_precompile_headers(${target} PRIVATE ${header})
  # ccache compares this short text instead of reading the whole precompiled header for every file.
  file(SHA256 ${PROJECT_SOURCE_DIR}/src/prefix.h sum)
  file(CONFIGURE OUTPUT ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.gch.sum @ONLY
       CONTENT "${target} ${sum} ${CMAKE_CXX_COMPILER_VERSION} ${Qt6_VERSION} ${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_RELEASE}")
endfunction()

# The common part of every library and program. They share one precompiled header, that of the target "prefix" unless
# another one is named.
function(house_prefix target)
  set(owner prefix)
  if(ARGC GREATER 1)
    set(owner ${ARGV1})
  elseif(NOT TARGET prefix)
    file(WRITE ${CMAKE_BINARY_DIR}/prefix.cpp "")
    add_library(prefix OBJECT ${CMAKE_BINARY_DIR}/prefix.cpp)
    target_link_libraries(prefix PUBLIC Qt6::Widgets Qt6::Sql)
    precompile(prefix ${PROJECT_SOURCE_DIR}/src/prefix.h)
    set_target_properties(prefix PROPERTIES AUTOMOC OFF)
  endif()
  target_link_libraries(${target} PUBLIC Qt6::Widgets Qt6::Sql)
  if(NOT target STREQUAL owner)
    target_precompile_headers(${target} REUSE_FROM ${owner})
  endif()

  # Ninja runs moc again only when a file it knows has changed: a new file needs a fresh start.
  set(list ${CMAKE_CURRENT_BINARY_DIR}/${target}.sources)
  get_target_property(sources ${target} SOURCES)
  set(before "")
  if(EXISTS ${list})
    file(READ ${list} before)
  endif()
  if(NOT before STREQUAL "${sources}")
    file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${target}_autogen/timestamp)
    file(WRITE ${list} "${sources}")
  endif()
endfunction()

# room(platform/database USES ...): the library platform_database with all sources of the folder.
function(room folder)
  cmake_parse_arguments(ROOM "" "" "USES" ${ARGN})
  string(REPLACE "/" "_" target ${folder})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${folder}/*.cpp
                                              ${PROJECT_SOURCE_DIR}/src/${folder}/*.h)
  add_library(${target} STATIC ${sources})
  target_include_directories(${target} PUBLIC ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${target} PUBLIC ${ROOM_USES})
  house_prefix(${target})
endfunction()

# A feature: a room with windows, which enter themselves in the catalogue when the program starts.
function(feature folder)
  room(${folder} ${ARGN})
  string(REPLACE "/" "_" target ${folder})
  set_property(GLOBAL APPEND PROPERTY HOUSE_FEATURES ${target})
endfunction()

# Links features whole: nothing calls a window by its symbol, so the linker would leave it out.
function(link_features target)
  target_link_libraries(${target} PRIVATE -Wl,--whole-archive ${ARGN} -Wl,--no-whole-archive)
endfunction()
