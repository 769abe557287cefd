# What the layers stand on. Headers of these libraries are included by .cpp files only.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
pkg_check_modules(LIBS REQUIRED IMPORTED_TARGET
  libcrypto sdl2 epoxy egl freetype2 harfbuzz fribidi openal vorbisfile vorbisenc theoradec bullet pugixml libcurl libsecret-1 zlib libpcre2-16 libwebp)
link_libraries(Threads::Threads ${CMAKE_DL_LIBS})
# System headers: their warnings are not ours. As the cache has them: the first run of cmake may see more of them (-isystem) than all
# later ones, and everything would be compiled again.
include_directories(SYSTEM $CACHE{LIBS_INCLUDE_DIRS})
link_libraries(${LIBS_LINK_LIBRARIES} vorbis ogg)
add_compile_definitions(ASIO_STANDALONE ASIO_HAS_CO_AWAIT ASIO_HAS_STD_COROUTINE)
