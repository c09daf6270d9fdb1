# Programs under the sanitizers keep the graphics driver's modules loaded, so that leak reports can name them.
function(spool_sanitize target)
  if(SPOOL_SANITIZE)
    target_sources(${target} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/KeepModules.cpp)
  endif()
endfunction()
