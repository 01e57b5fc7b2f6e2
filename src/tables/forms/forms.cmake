# The rows of the tables as C++, made from the forms.
file(GLOB forms CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/tables/forms/[!.]*.form)
set(generator ${PROJECT_SOURCE_DIR}/src/tables/forms/generate.py)
set(generated ${PROJECT_BINARY_DIR}/generated)
set(outputs ${generated}/tables/Rows.h)
foreach(form ${forms})
  get_filename_component(name ${form} NAME_WE)
  list(APPEND outputs ${generated}/tables/${name}.cpp)
endforeach()

find_package(Python3 REQUIRED COMPONENTS Interpreter)
# The stamp is newer than the forms even when the outputs have not changed.
add_custom_command(
  OUTPUT ${generated}/tables/stamp
  BYPRODUCTS ${outputs}
  COMMAND Python3::Interpreter ${generator} ${generated}/tables ${forms}
  COMMAND ${CMAKE_COMMAND} -E touch ${generated}/tables/stamp
  DEPENDS ${forms} ${generator}
  COMMENT "Making the rows of the tables" VERBATIM)
add_custom_target(rows DEPENDS ${generated}/tables/stamp)
add_dependencies(tables rows)
target_sources(tables PRIVATE ${outputs})
set_source_files_properties(${outputs} PROPERTIES UNITY_GROUP rows)
target_include_directories(tables PUBLIC ${generated})
