# The files of content/shaders as one table in the program: cmake -DFOLDER=… -DOUT=… -P shaders.cmake
file(GLOB files ${FOLDER}/*.glsl)
set(text "#include \"engine/render/shaders.h\"\nextern const std::vector<ShaderFile> shaderFiles{\n")
foreach(f ${files})
  get_filename_component(name ${f} NAME_WE)
  file(READ ${f} source)
  string(APPEND text "{\"${name}\", R\"--(${source})--\"},\n")
endforeach()
file(WRITE ${OUT} "${text}};\n")
