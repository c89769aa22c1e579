# Programs that need what the game ships with or downloads
function(content_tests name)
  game_tests(${name} ${ARGN})
  foreach(program ${name}_tests ${name}_bench)
    if(TARGET ${program})
      target_compile_definitions(${program} PRIVATE PACKED_CONTENT="${packed}")
      add_dependencies(${program} assets)
    endif()
  endforeach()
endfunction()

foreach(module engine core model ui battle_data battle_skills battle_board battle_flow)
  game_tests(${module} ${module})
endforeach()
content_tests(battle_view battle_view)
content_tests(server server battle_flow)
content_tests(content launch battle_view ${features})
# The client's side of the wire is tested against the real server.
content_tests(net server)
# Whole missions of the sample stages
content_tests(stages server battle_flow)
content_tests(launch launch server)

# What the screens stand on, and the screens: each with a player and a server of his own (PlayerTest.h)
set(roster_panels growth) # the hero list has its panel for selling
foreach(module hub purchases heroes rewards ${features})
  content_tests(${module} ${module} ${${module}_panels} launch server)
endforeach()
# All screens together
content_tests(screens ${features} launch server)
# Somebody plays for the first time, by himself.
content_tests(first_hour ${features} launch server)
