# Loadable modules. Each load of one has statics of its own, so the file shows nothing but its entry,
# and runs only on the stage that it was built for: one with the same headers, made by the same compiler.
set(fingerprint ${CMAKE_BINARY_DIR}/generated/stage_fingerprint.h)
file(GLOB_RECURSE stage_headers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/stage/*.h)
add_custom_command(
  OUTPUT ${fingerprint}
  COMMAND ${CMAKE_COMMAND} -DSOURCE=${CMAKE_SOURCE_DIR}/src/stage -DOUTPUT=${fingerprint}
          "-DCOMPILER=${CMAKE_CXX_COMPILER_ID} ${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_SYSTEM_PROCESSOR} ${CHECKED}"
          -P ${CMAKE_SOURCE_DIR}/cmake/Fingerprint.cmake
  DEPENDS ${stage_headers} ${CMAKE_SOURCE_DIR}/cmake/Fingerprint.cmake
  VERBATIM)
target_sources(stage PRIVATE ${fingerprint})
target_include_directories(stage PRIVATE ${CMAKE_BINARY_DIR}/generated)

# add_module(name sources...) makes the module file name.so; what else it needs is linked as usual.
function(add_module name)
  add_library(${name} MODULE ${ARGN} ${CMAKE_SOURCE_DIR}/cmake/ModuleEntry.cpp)
  set_target_properties(${name} PROPERTIES PREFIX "" LINK_DEPENDS ${CMAKE_SOURCE_DIR}/cmake/module.map)
  target_include_directories(${name} PRIVATE ${CMAKE_BINARY_DIR}/generated)
  target_compile_options(${name} PRIVATE -fno-gnu-unique -fvisibility-inlines-hidden)
  target_link_options(${name} PRIVATE -Wl,--version-script=${CMAKE_SOURCE_DIR}/cmake/module.map)
  target_link_libraries(${name} PRIVATE stage)
endfunction()
