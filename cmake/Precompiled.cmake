# precompile(target headers...): the target's sources start from what nearly every source includes, read once. Other
# targets that are compiled with the same options take it over: target_precompile_headers(other REUSE_FROM target).
# Sources go on including what they use, as other compilers' builds may do without.
set(CMAKE_PCH_PROLOGUE "")  # or warnings in these headers would be lost
function(precompile target)
  set(headers stage/base/Delegate.h stage/base/Value.h stage/display/Container.h)
  list(TRANSFORM headers REPLACE "(.+)" "\"\\1\"" OUTPUT_VARIABLE quoted)  # so no path of this checkout gets in
  target_precompile_headers(${target} PRIVATE
    <algorithm> <cmath> <cstring> <functional> <map> <memory> <optional> <set> <string> <unordered_map> <variant>
    <vector> ${quoted} ${ARGN})
  set_target_properties(${target} PROPERTIES DEFINE_SYMBOL "")  # a definition of its own would bar others

  # The compiler writes other bytes each time, so its cache goes by the content of the headers.
  get_target_property(build ${target} BINARY_DIR)
  set(sum ${build}/CMakeFiles/${target}.dir/cmake_pch.hxx.gch.sum)
  list(JOIN headers " " headers)
  add_custom_command(
    OUTPUT ${sum}
    COMMAND ${CMAKE_COMMAND} -DSOURCE=${CMAKE_SOURCE_DIR}/src "-DHEADERS=${headers}" -DOUTPUT=${sum}
            -P ${CMAKE_SOURCE_DIR}/cmake/PrecompiledSum.cmake
    DEPENDS ${stage_headers} ${CMAKE_SOURCE_DIR}/cmake/PrecompiledSum.cmake
    VERBATIM)
  add_custom_target(${target}_headers DEPENDS ${sum})
  add_dependencies(${target} ${target}_headers)
endfunction()
