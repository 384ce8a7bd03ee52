# System headers are most of what the compiler reads for a source file, so builds read them only once. ./test
# --sanitize doesn't, and so finds missing includes.
#
# The compiler cache can't look into a precompiled file, and uses its checksum: the same in all checkouts.
set(CMAKE_CXX_COMPILE_OPTIONS_PIE -fPIC)  # programs must be compiled with the same flags

# precompile(NAME DEFINITIONS HEADER...): creates NAME.pch, unless there is one that the compiler accepts. It
# rejects those made by another version, with other flags or from other headers.
function(precompile name definitions)
    if(NOT PRECOMPILE)
        return()
    endif()
    list(TRANSFORM ARGN REPLACE "(.+)" "#include <\\1>\n")
    string(CONCAT headers ${ARGN})
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/${name}.h CONTENT "${headers}")  # only if it changed
    string(TOUPPER "${CMAKE_BUILD_TYPE}" type)
    separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${type}}")
    list(APPEND flags -std=c++20 -fPIC -pthread -fwrapv ${SANITIZE_FLAGS} ${definitions})
    execute_process(COMMAND ${CMAKE_CXX_COMPILER} ${flags} -Xclang -fmodules-validate-system-headers
                            -include-pch ${name}.pch -fsyntax-only -x c++ /dev/null
                    RESULT_VARIABLE fault ERROR_QUIET WORKING_DIRECTORY ${CMAKE_BINARY_DIR})
    if(fault EQUAL 0)
        return()
    endif()
    set(compile ${CMAKE_CXX_COMPILER} ${flags} -x c++-header ${name}.h)
    execute_process(COMMAND ${compile} -E -P OUTPUT_VARIABLE read WORKING_DIRECTORY ${CMAKE_BINARY_DIR}
                    COMMAND_ERROR_IS_FATAL ANY)
    string(SHA256 sum "${flags} ${read}")
    file(WRITE ${CMAKE_BINARY_DIR}/${name}.pch.sum ${sum})
    execute_process(COMMAND ${compile} -Xclang -fno-pch-timestamp -o ${name}.pch
                    WORKING_DIRECTORY ${CMAKE_BINARY_DIR} COMMAND_ERROR_IS_FATAL ANY)
endfunction()

function(use_precompiled target name)
    if(PRECOMPILE)
        target_compile_options(${target} PRIVATE -include-pch ${name}.pch)
    endif()
endfunction()
