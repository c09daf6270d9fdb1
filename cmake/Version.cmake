# Tells the game which commit it was built from: cmake -D FILE=... -P Version.cmake. Without git it does not know.
execute_process(COMMAND git rev-parse --short=12 HEAD
  WORKING_DIRECTORY ${CMAKE_CURRENT_LIST_DIR} OUTPUT_VARIABLE commit OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
set(known "")
if(EXISTS ${FILE})
  file(READ ${FILE} known)
endif()
if(NOT known MATCHES "\"CommitId\": \"${commit}\"")
  string(TIMESTAMP now "%d-%m-%Y %H:%M" UTC)
  file(WRITE ${FILE} "{\"CommitId\": \"${commit}\", \"LoadTime\": \"${now}\"}\n")
endif()
