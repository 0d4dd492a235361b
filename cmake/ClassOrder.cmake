# cmake -D ROOT=<src> -D FOLDER=<folder below it> -P ClassOrder.cmake
#
# Fails when classes of the folder need each other in a circle.
cmake_minimum_required(VERSION 3.25)

file(GLOB files ${ROOT}/${FOLDER}/*.h ${ROOT}/${FOLDER}/*.cpp)
foreach(file ${files})
  cmake_path(GET file STEM class)
  list(APPEND classes ${class})
  file(STRINGS ${file} includes REGEX "^#include \"${FOLDER}/[^/]+\\.h\"")
  list(TRANSFORM includes REPLACE ".*/(.*)\\.h\".*" "\\1")
  list(REMOVE_ITEM includes ${class})
  list(APPEND needs_${class} ${includes})
endforeach()
list(REMOVE_DUPLICATES classes)

# Whoever needs nobody that is left goes, until all have gone or each needs another one.
set(former "")
while(NOT "${classes}" STREQUAL "${former}")
  set(former ${classes})
  foreach(class ${former})
    set(next_${class})
    foreach(need ${needs_${class}})
      if(need IN_LIST classes)
        set(next_${class} ${need})
      endif()
    endforeach()
    if(NOT next_${class})
      list(REMOVE_ITEM classes ${class})
    endif()
  endforeach()
endwhile()

if(classes)
  list(GET classes 0 class)
  while(NOT class IN_LIST way)
    list(APPEND way ${class})
    set(class ${next_${class}})
  endwhile()
  list(FIND way ${class} start) # The way may lead to the circle first.
  list(SUBLIST way ${start} -1 circle)
  list(JOIN circle " -> " circle)
  message(FATAL_ERROR "Classes of ${FOLDER} need each other in a circle:\n"
    "  ${circle} -> ${class}\n"
    "What a lower one needs is handed to it; what it has to tell is an event.")
endif()
