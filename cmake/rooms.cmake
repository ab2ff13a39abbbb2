# The folders of the house are libraries; their sources are found by pattern, so that nobody edits a list of files.

# Precompiles the first header for the target, and for others that then reuse it; the rest are those it includes.
function(precompile target header)
  # Named as sources name it, it reads the same in every checkout.
  file(RELATIVE_PATH name ${PROJECT_SOURCE_DIR} ${header})
  string(REGEX REPLACE "^(src|tests)/" "" name ${name})
  target_precompile_headers(${target} PRIVATE "\"${name}\"")
  # ccache compares this short text instead of reading the whole precompiled header for every file.
  set(sums "")
  foreach(file ${header} ${ARGN})
    file(SHA256 ${file} sum)
    string(APPEND sums "${sum} ")
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${file})
  endforeach()
  file(CONFIGURE OUTPUT ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.pch.sum @ONLY
       CONTENT "${target} ${sums}${CMAKE_CXX_COMPILER_VERSION} ${Qt6_VERSION} ${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_RELEASE}")
endfunction()

# The common part of every library and program. They share one precompiled header, that of the target "prefix" unless
# another one is named.
function(house_prefix target)
  set(owner prefix)
  if(ARGC GREATER 1)
    set(owner ${ARGV1})
  elseif(NOT TARGET prefix)
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/prefix.cpp CONTENT "")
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

# room(platform/database USES ... PRIVATE ...): the library platform_database with all sources of the folder. It may use
# only what stands before it. PRIVATE names outside libraries that its headers don't show.
function(room folder)
  cmake_parse_arguments(ROOM "" "" "USES;PRIVATE" ${ARGN})
  string(REPLACE "/" "_" target ${folder})
  foreach(used ${ROOM_USES})
    if(NOT TARGET ${used})
      message(FATAL_ERROR "${folder} uses ${used}, which doesn't stand before it")
    endif()
  endforeach()
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${folder}/*.cpp)
  if(NOT sources)
    add_library(${target} INTERFACE)
    target_link_libraries(${target} INTERFACE ${ROOM_USES})
    return()
  endif()
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${folder}/*.h)
  add_library(${target} STATIC ${sources} ${headers})
  target_link_libraries(${target} PUBLIC ${ROOM_USES} PRIVATE ${ROOM_PRIVATE})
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
  set(archives "")
  foreach(feature ${ARGN})
    get_target_property(type ${feature} TYPE)
    if(type STREQUAL "STATIC_LIBRARY")
      list(APPEND archives $<TARGET_FILE:${feature}>)
    endif()
  endforeach()
  target_link_libraries(${target} PRIVATE -Wl,--whole-archive ${archives} -Wl,--no-whole-archive ${ARGN})
endfunction()
