# Precompiled headers that several targets share. A precompiled header contains the paths of its files, so it differs
# between two checkouts. ccache compares the .sum file beside it instead and can therefore serve both checkouts. With
# CMake's own target_precompile_headers, a second checkout would get nothing from ccache.
#
# The header's templates are instantiated here once. Otherwise this would take a quarter of each file's compile time.

# add_precompiled_header(NAME HEADER) compiles the header.
function(add_precompiled_header name header)
  set(output ${CMAKE_BINARY_DIR}/precompiled/${name}.pch)
  string(TOUPPER "${CMAKE_BUILD_TYPE}" type)
  separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${type}}")
  set(compile ${CMAKE_CXX_COMPILER} ${flags} -std=c++20 -pthread -I${CMAKE_SOURCE_DIR} -x c++-header ${header}
    $<$<BOOL:${SANITIZE}>:-fsanitize=address,undefined>)
  add_custom_command(OUTPUT ${output}
    COMMAND ${compile} -fpch-instantiate-templates -o ${output} -MD -MQ ${output} -MF ${output}.d
    COMMAND sh -c "\"$@\" | sha256sum > \"$0\"" ${output}.sum ${compile} -E -P -dD
    DEPENDS ${header} DEPFILE ${output}.d COMMENT "precompiled/${name}" VERBATIM COMMAND_EXPAND_LISTS)
  add_custom_target(precompiled-${name} DEPENDS ${output})
endfunction()

# use_precompiled_header(TARGET NAME) includes it in all files of the target.
function(use_precompiled_header target name)
  set(output ${CMAKE_BINARY_DIR}/precompiled/${name}.pch)
  add_dependencies(${target} precompiled-${name})
  target_compile_options(${target} PRIVATE -include-pch ${output} -pthread)
  get_target_property(files ${target} SOURCES)
  set_property(SOURCE ${files} APPEND PROPERTY OBJECT_DEPENDS ${output})
endfunction()
