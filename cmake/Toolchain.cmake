# Compiler, linker and warnings: the same for every target of the project.

find_program(CCACHE ccache)
if(CCACHE)
  # Relative paths and no directory in the hash let several work trees share what they have compiled.
  set(CMAKE_CXX_COMPILER_LAUNCHER
      ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
  include(CheckLinkerFlag)
  check_linker_flag(CXX -fuse-ld=mold KNOWS_MOLD) # A phone's compiler may not.
endif()
if(KNOWS_MOLD)
  add_link_options(-fuse-ld=mold)
endif()

if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
  # Archives that only name their objects: no second copy of two gigabytes in each build.
  set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcsT <TARGET> <LINK_FLAGS> <OBJECTS>")
  set(CMAKE_CXX_ARCHIVE_FINISH "")
endif()

# ./test makes errors of them. Elsewhere a newer compiler's new warning must not keep anybody from building.
add_library(duel_warnings INTERFACE)
target_compile_options(duel_warnings INTERFACE -Wall -Wextra -Wshadow -Wnon-virtual-dtor)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
  # This compiler sees overlapping copies in every "text" + string that it inlines, and unset values in optional ones.
  target_compile_options(duel_warnings INTERFACE -Wno-restrict -Wno-maybe-uninitialized)
endif()

if(DUEL_FUZZ)
  add_compile_options(-fsanitize=fuzzer-no-link,address,undefined -fno-sanitize-recover=undefined)
  add_link_options(-fsanitize=address,undefined)
endif()

if(DUEL_SANITIZE)
  # -g1: a finding needs names and lines, not values. With these the build takes a fifth longer and twice the disk.
  # A null pointer is met when it is used; tools/fuzz looks at both here left out. They would double each program, since what
  # they note of inline functions is kept for every file that reads their header.
  add_compile_options(-g1 -fsanitize=address,undefined -fno-sanitize=null,alignment -fno-sanitize-recover=undefined
                      -fno-omit-frame-pointer)
  add_compile_definitions(_GLIBCXX_ASSERTIONS) # Newer compilers check places in lists and texts without being told.
  add_link_options(-fsanitize=address,undefined)
endif()
