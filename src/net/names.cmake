# The messages' names for logs: a case for each line of the list in protocolno.h, so no two can have one number.
set(list ${PROJECT_SOURCE_DIR}/src/net/protocolno.h)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${list})
file(STRINGS ${list} names REGEX "^ +[A-Z0-9_]+ = ")
list(TRANSFORM names REPLACE " *([A-Z0-9_]+) = .*" "case \\1: return \"\\1\"")
list(JOIN names ";\n" names)
file(CONFIGURE OUTPUT generated/net/messageNames.inc CONTENT "${names};\n" @ONLY)
target_include_directories(net PRIVATE ${PROJECT_BINARY_DIR}/generated)
