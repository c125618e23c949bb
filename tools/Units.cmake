# Up to eight files of one folder are compiled as one, since most of a file's time goes to the headers that its neighbours
# read as well. So two files of a folder can't both have a `static int count()`. The units name their files from the
# project's folder, so that ccache knows them in another checkout.

option(UNITS "Compile files together; editors want to know how each is compiled" ON)

# put_into_units(VARIABLE): the files that it lists become units.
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
