# System headers are most of what the compiler reads for a source file, so builds read them once. Sanitized ones do
# without, and find includes that are missing.
#
# The compiler cache can't look into a precompiled file and goes by the sum beside it: the same in all checkouts.
set(CMAKE_CXX_COMPILE_OPTIONS_PIE -fPIC)  # programs must be compiled as the file was

# precompile(NAME DEFINITIONS HEADER...): makes NAME.pch, unless it is there.
function(precompile name definitions)
    set(file ${CMAKE_BINARY_DIR}/${name}.pch)
    if(NOT PRECOMPILE OR NOT ${CMAKE_CURRENT_FUNCTION_LIST_FILE} IS_NEWER_THAN ${file})
        return()
    endif()
    list(TRANSFORM ARGN REPLACE "(.+)" "#include <\\1>\n")
    string(CONCAT headers ${ARGN})
    file(WRITE ${CMAKE_BINARY_DIR}/${name}.h "${headers}")
    string(TOUPPER ${CMAKE_BUILD_TYPE} type)
    separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${type}}")
    list(APPEND flags -std=c++20 -fPIC -pthread -fwrapv ${definitions})
    set(compile ${CMAKE_CXX_COMPILER} ${flags} -x c++-header ${name}.h)
    execute_process(COMMAND ${compile} -E -P OUTPUT_VARIABLE read WORKING_DIRECTORY ${CMAKE_BINARY_DIR}
                    COMMAND_ERROR_IS_FATAL ANY)
    string(SHA256 sum "${flags} ${read}")
    file(WRITE ${file}.sum ${sum})
    execute_process(COMMAND ${compile} -Xclang -fno-pch-timestamp -o ${name}.pch
                    WORKING_DIRECTORY ${CMAKE_BINARY_DIR} COMMAND_ERROR_IS_FATAL ANY)
endfunction()

function(use_precompiled target name)
    if(PRECOMPILE)
        target_compile_options(${target} PRIVATE -include-pch ${name}.pch)
    endif()
endfunction()
