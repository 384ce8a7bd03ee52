"""A full camp, a thing of each kind on its cells; kit.screens shows it."""

# The farthest row first: grass, sand, dead land; white or purple fog over dead land.
GROUND = ('  dddgggppp ',
          ' ddddgggfppp',
          'ddddggggffpp',
          'dddggggggff ',
          'dddgggggggf ',
          ' dgggggggss ',
          'gggggggggss ',
          'gggggggggss ',
          ' ggggggggss ',
          '  gggggggs  ')
FOGS = {'f': ('fog',), 'p': ('fog_purple_1', 'fog_purple_2', 'fog_purple_3')}

THINGS = {
    'home': [(7, 7)], 'home_4': [(6, 9)], 'tree_3': [(2, 9), (4, 9), (3, 8), (0, 7)],
    'tree_4': [(3, 9)], 'tree_7': [(7, 9)], 'tree_6': [(1, 8)],
    'stone_2': [(2, 8), (0, 2), (1, 2)], 'zomblin_cave': [(4, 8)], 'bush_4': [(7, 8)],
    'bush_2': [(1, 7), (0, 3), (1, 3)], 'mushroom_4': [(2, 7)], 'flower_4': [(3, 7)],
    'life_essence_1': [(4, 7)], 'bush_5': [(5, 7)], 'flower_3': [(0, 6), (7, 2), (8, 2)],
    'zomblin_2': [(1, 6)], 'zomblin_1': [(2, 6)], 'life_essence_3': [(3, 6)], 'bricks_2': [(4, 6)],
    'egg_star': [(5, 6)], 'dragon_flower_great': [(8, 6)], 'mushroom_2': [(0, 5), (3, 2), (4, 2)],
    'flower_2': [(1, 5), (6, 1), (7, 1)],
    'flower_1': [(2, 5), (8, 5), (1, 4), (5, 0), (6, 0), (7, 0)], 'dragon_star_adult': [(4, 5)],
    'coins_2': [(6, 5)], 'chest_5_open': [(7, 5)], 'bush_3': [(9, 5)], 'mushroom_6': [(2, 4)],
    'life_essence_2': [(3, 4)], 'mushroom_1': [(4, 4), (3, 3), (4, 3), (4, 1)],
    'living_stone_2': [(5, 4)], 'egg_stone': [(6, 4)], 'dragon_adult': [(7, 4)],
    'dragon_stone_adult': [(8, 4)], 'sky_toy_4': [(9, 4)], 'shell_5': [(10, 4)],
    'dragon_water_child': [(2, 3)], 'egg': [(5, 3)], 'coin': [(6, 3)], 'gems_1': [(7, 3)],
    'toy_1': [(8, 3)], 'dragon_water_adult': [(9, 3)], 'shell_4': [(10, 3)], 'stone_3': [(2, 2)],
    'mushroom_3': [(5, 2)], 'flower_5': [(6, 2)], 'shell_2': [(9, 2)], 'shell_3': [(10, 2)],
    'stone_1': [(1, 1), (2, 1)], 'bush_1': [(3, 1), (9, 0)], 'dragon_baby': [(5, 1)],
    'loot_orb_3': [(8, 1)], 'toy_2': [(9, 1)], 'shell_1': [(10, 1)], 'tree_1': [(2, 0), (3, 0)],
    'tree_2': [(4, 0)], 'key_moon': [(8, 0)]}
GROUNDS = {
    'g': ('cell_grass_a', 'cell_grass_b', 'cell_grass_c', 'cell_grass_d'),
    's': ('cell_sand_a', 'cell_sand_b'), 'd': ('cell_dead',), 'f': ('cell_dead',),
    'p': ('cell_dead',)}
HOMES = ('home', 'home_4')       # two cells wide and deep
IMMUNE = ('zomblin', 'nexus')   # keep their colours on dead land
