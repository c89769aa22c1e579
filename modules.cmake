# The folders and what each may include. Includes point one way: a module sees what stands above it here.
outside(sdl2 sdl2)
outside(epoxy epoxy)
outside(openal openal)
outside(vorbis vorbisfile)
outside(vorbisenc vorbisenc vorbis ogg)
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
outside(xml libxml-2.0)
outside(httplib cpp-httplib)
find_package(Boost 1.81 REQUIRED COMPONENTS json)

game_module(engine engine PkgConfig::fmt Boost::json Threads::Threads PkgConfig::sdl2 PkgConfig::epoxy PkgConfig::openal
            PkgConfig::vorbis PkgConfig::freetype PkgConfig::png PkgConfig::harfbuzz PkgConfig::archive)
game_module(core game/core engine PkgConfig::crypto PkgConfig::sqlite)
game_module(net game/net core PkgConfig::curl PkgConfig::ssl)
game_module(model game/model net)
game_module(ui game/ui model)
game_module(launch game/launch ui)
game_module(hub game/hub ui PkgConfig::xml)
game_module(purchases game/purchases launch hub)
game_module(battle_data game/battle/data model)
game_module(battle_skills game/battle/skills battle_data)
game_module(battle_board game/battle/board battle_data)
game_module(battle_flow game/battle/flow battle_skills battle_board)
game_module(heroes game/heroes purchases battle_skills)
game_module(rewards game/rewards heroes)
game_module(battle_view game/battle/view battle_flow rewards)
game_module(server server model PkgConfig::ssl PkgConfig::httplib)

# The screens, one folder a feature. One may take in widgets and awaited answers of those before it; all others open its
# screens by name.
set(features social missions roster growth talents summon shop events constellation map lobby tutorial)
set(before launch battle_view)
foreach(feature ${features})
  game_module(${feature} game/features/${feature} ${before})
  list(APPEND before ${feature})
endforeach()

# Readable sources become what ships with the game (content/builtin.bundle) and what it downloads (content/files).
add_executable(packAssets tools/packAssets.cpp tools/ArtSource.cpp tools/Score.cpp)
link_modules(packAssets engine PkgConfig::svg PkgConfig::vorbisenc)
add_executable(packContent tools/packContent.cpp)
link_modules(packContent core)

set(packed ${CMAKE_BINARY_DIR}/content)
function(pack_bundle file folder) # and a bundle for each atlas that follows
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS content/art/* ${folder}/art/* ${folder}/skeletons/* ${folder}/series/*
       ${folder}/templates/* ${folder}/effects/* ${folder}/sounds/* ${folder}/sequences/* ${folder}/lessons/* ${folder}/texts/*)
  list(TRANSFORM ARGN REPLACE "(.+)" "${packed}/bundles/\\1.bundle" OUTPUT_VARIABLE apart)
  add_custom_command(OUTPUT ${file} ${apart}
                     COMMAND packAssets ${file} ${CMAKE_SOURCE_DIR}/content/art ${CMAKE_SOURCE_DIR}/${folder} ${ARGN}
                     DEPENDS packAssets ${sources} COMMENT "Packing ${folder}" VERBATIM)
endfunction()
pack_bundle(${packed}/builtin.bundle content)
pack_bundle(${packed}/bundles/figures.bundle content/bundles/figures portraits offers)
pack_bundle(${packed}/bundles/scenes.bundle content/bundles/scenes planets)
file(GLOB_RECURSE sources CONFIGURE_DEPENDS content/tables/* content/texts/* content/stages/* content/server/* content/pages/*)
add_custom_command(OUTPUT ${packed}/manifest.json COMMAND packContent ${packed} ${CMAKE_SOURCE_DIR}/content
                   DEPENDS packContent ${packed}/bundles/figures.bundle ${packed}/bundles/scenes.bundle ${sources}
                   COMMENT "Packing the content" VERBATIM)
add_custom_target(assets ALL DEPENDS ${packed}/builtin.bundle ${packed}/manifest.json)

add_executable(simulateChains EXCLUDE_FROM_ALL tools/simulateChains.cpp)
link_modules(simulateChains battle_board)
add_executable(weighSounds EXCLUDE_FROM_ALL tools/weighSounds.cpp tools/Score.cpp)
link_modules(weighSounds engine PkgConfig::vorbisenc)

add_executable(game app/main.cpp app/LocalPlay.cpp)
link_modules(game launch battle_view ${features} server)
add_dependencies(game assets)

add_executable(gameServer app/server.cpp)
link_modules(gameServer server)
add_dependencies(gameServer assets)
