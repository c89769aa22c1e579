# The folders and what each may include. Includes point one way: a module sees what stands above it here.
outside(sdl2 sdl2)
outside(epoxy epoxy)
outside(openal openal)
outside(vorbis vorbisfile)
outside(fmt fmt)
outside(freetype freetype2)
outside(png libpng)
outside(harfbuzz harfbuzz)
outside(crypto libcrypto)
outside(ssl openssl)
outside(sqlite sqlite3)
outside(archive libarchive)
outside(curl libcurl)
outside(svg librsvg-2.0)
find_package(Boost 1.81 REQUIRED COMPONENTS json)

game_module(engine engine PkgConfig::fmt Boost::json Threads::Threads PkgConfig::sdl2 PkgConfig::epoxy PkgConfig::openal
            PkgConfig::vorbis PkgConfig::freetype PkgConfig::png PkgConfig::harfbuzz PkgConfig::archive)
game_module(core game/core engine PkgConfig::crypto PkgConfig::sqlite)
game_module(net game/net core PkgConfig::curl)
game_module(model game/model net)
game_module(ui game/ui model)
game_module(launch game/launch ui)
game_module(battle_data game/battle/data model)
game_module(battle_skills game/battle/skills battle_data)
game_module(battle_board game/battle/board battle_data)
game_module(battle_flow game/battle/flow battle_skills battle_board)
game_module(battle_view game/battle/view battle_flow ui)
game_module(server server core PkgConfig::ssl)

# Readable sources become one bundle that ships with the game.
add_executable(packAssets tools/packAssets.cpp tools/Score.cpp)
target_link_libraries(packAssets PRIVATE engine PkgConfig::svg)
file(GLOB_RECURSE assets CONFIGURE_DEPENDS content/art/* content/skeletons/* content/templates/* content/effects/*
     content/sounds/*)
set(builtin_assets ${CMAKE_BINARY_DIR}/content/builtin.bundle)
add_custom_command(OUTPUT ${builtin_assets} COMMAND packAssets ${builtin_assets} ${CMAKE_SOURCE_DIR}/content
                   DEPENDS packAssets ${assets} COMMENT "Packing the assets")
add_custom_target(assets ALL DEPENDS ${builtin_assets})

add_executable(game app/main.cpp)
link_modules(game PRIVATE launch battle_view server)
add_dependencies(game assets)
