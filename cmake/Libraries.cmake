# duel_library(<name> [ORDERED] [FOLDER <folder below src>] [NEEDS <our libraries>...] [USES <outside libraries>...])
#
# One library a folder. Its headers are reachable as "<folder>/Name.h" by those who declare that they need it and by
# nobody else: the include path leads through a folder of links in which only this library stands. Where it is ORDERED,
# its classes build on each other as the folders do: none needs another one in a circle.
function(duel_library name)
  cmake_parse_arguments(ARG "ORDERED" "FOLDER" "NEEDS;USES" ${ARGN})
  if(NOT ARG_FOLDER)
    set(ARG_FOLDER ${name})
  endif()
  if(ARG_FOLDER MATCHES "^sandbox/")
    set(source ${CMAKE_SOURCE_DIR}/${ARG_FOLDER})
  else()
    set(source ${CMAKE_SOURCE_DIR}/src/${ARG_FOLDER})
  endif()
  duel_sources(sources ${source})

  set(gate ${CMAKE_BINARY_DIR}/include/${name})
  cmake_path(GET ARG_FOLDER PARENT_PATH parent)
  file(MAKE_DIRECTORY ${gate}/${parent})
  file(CREATE_LINK ${source} ${gate}/${ARG_FOLDER} SYMBOLIC)

  if(NOT sources) # Headers only, so far.
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${gate})
    target_link_libraries(${name} INTERFACE ${ARG_NEEDS})
    return()
  endif()
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${gate})
  target_link_libraries(${name} PUBLIC ${ARG_NEEDS} PRIVATE ${ARG_USES} duel_warnings)
  if(ARG_ORDERED)
    duel_keep_order(${name})
  endif()
endfunction()

# Each change to a file of the library is checked before anything is compiled.
function(duel_keep_order name)
  file(GLOB files CONFIGURE_DEPENDS ${source}/*.h ${source}/*.cpp)
  set(checked ${CMAKE_BINARY_DIR}/order/${name})
  file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/order)
  add_custom_command(OUTPUT ${checked}
    COMMAND ${CMAKE_COMMAND} -D ROOT=${CMAKE_SOURCE_DIR}/src -D FOLDER=${ARG_FOLDER} -P ${CMAKE_SOURCE_DIR}/cmake/ClassOrder.cmake
    COMMAND ${CMAKE_COMMAND} -E touch ${checked}
    DEPENDS ${files} ${CMAKE_SOURCE_DIR}/cmake/ClassOrder.cmake
    COMMENT "Looking for circles in ${ARG_FOLDER}"
    VERBATIM)
  target_sources(${name} PRIVATE ${checked})
endfunction()

# duel_tests(<library> [SHARDS <count>] [NEEDS ...] [USES ...])
#
# One test program for all of tests/<folder of this CMakeLists>. One that takes long runs in several shares side by side.
function(duel_tests library)
  cmake_parse_arguments(ARG "" "SHARDS" "NEEDS;USES" ${ARGN})
  if(NOT ARG_SHARDS)
    set(ARG_SHARDS 1)
  endif()
  duel_sources(sources ${CMAKE_CURRENT_SOURCE_DIR})
  add_executable(${library}_tests ${sources})
  target_include_directories(${library}_tests PRIVATE ${CMAKE_SOURCE_DIR})
  target_link_libraries(${library}_tests PRIVATE ${library} ${ARG_NEEDS} ${ARG_USES} test_program duel_warnings GTest::gmock)
  foreach(shard RANGE 1 ${ARG_SHARDS})
    set(name ${library})
    if(shard GREATER 1)
      set(name ${library}-${shard})
    endif()
    math(EXPR index "${shard} - 1")
    add_test(NAME ${name} COMMAND ${library}_tests --gtest_brief=1)
    set_tests_properties(${name} PROPERTIES TIMEOUT 3600
      ENVIRONMENT "GTEST_TOTAL_SHARDS=${ARG_SHARDS};GTEST_SHARD_INDEX=${index}")
  endforeach()
endfunction()

# All .cpp files below a folder, except those of folders below it that have a CMakeLists.txt of their own.
function(duel_sources result folder)
  file(GLOB_RECURSE found CONFIGURE_DEPENDS ${folder}/*.cpp)
  file(GLOB_RECURSE owners CONFIGURE_DEPENDS ${folder}/*/CMakeLists.txt)
  foreach(owner ${owners})
    cmake_path(GET owner PARENT_PATH inner)
    file(GLOB_RECURSE others ${inner}/*)
    list(REMOVE_ITEM found ${others})
  endforeach()
  set(${result} ${found} PARENT_SCOPE)
endfunction()
