# Compiles up to eight files of a folder together as one unit. This is faster, because most of the compile time is spent
# on headers that these files share. As a result, two files of a folder can't both define `static int count()`.
# Units include their files by paths relative to the project's folder, so that ccache also works for other checkouts.
#
# CMake's own UNITY_BUILD doesn't respect folders. A new file in client/ would move many others into another unit, and
# half of client/ would be compiled again instead of two units.

option(UNITS "Compile several files together; turn this off for editors" ON)

# put_into_units(VARIABLE) replaces the files in this list by units.
function(put_into_units variable)
  if(NOT UNITS)
    return()
  endif()
  set(units)
  foreach(file ${${variable}})
    file(RELATIVE_PATH file ${CMAKE_SOURCE_DIR} ${file})
    get_filename_component(folder ${file} DIRECTORY)
    math(EXPR number "0${number_${folder}} + 1")
    set(number_${folder} ${number})
    math(EXPR number "(${number} - 1) / 8")
    set(unit ${CMAKE_BINARY_DIR}/units/${variable}/${folder}/${number}.cpp)
    list(APPEND units ${unit})
    string(APPEND content_${unit} "#include \"${file}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES units)
  foreach(unit ${units})
    file(CONFIGURE OUTPUT ${unit} CONTENT "${content_${unit}}" @ONLY)
  endforeach()
  set(${variable} ${units} PARENT_SCOPE)
endfunction()
