# The folders of the house are libraries; their sources are found by pattern, so that nobody edits a list of files.

# Precompiles a header for the target, and for others that then reuse it. Named as sources name it, it reads the same
# in every checkout.
function(precompile target header)
  target_precompile_headers(${target} PRIVATE "\"${header}\"")
  # ccache compares this word instead of the whole precompiled header, and besides it every header that went into that.
  file(CONFIGURE OUTPUT ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.pch.sum CONTENT ${target})
endfunction()

# The precompiled header of the libraries and programs that are declared from here on.
function(prefix target header)
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/prefix.cpp CONTENT "")
  add_library(${target} OBJECT ${CMAKE_BINARY_DIR}/prefix.cpp)
  target_link_libraries(${target} PUBLIC Qt6::Widgets Qt6::Sql)
  precompile(${target} ${header})
  set_target_properties(${target} PROPERTIES AUTOMOC OFF)
  set_property(GLOBAL PROPERTY HOUSE_PREFIX ${target})
endfunction()

# The common part of every library and program. It reuses the precompiled header of the last prefix(), or that of the
# target named.
function(house_prefix target)
  get_property(owner GLOBAL PROPERTY HOUSE_PREFIX)
  if(ARGC GREATER 1)
    set(owner ${ARGV1})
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
