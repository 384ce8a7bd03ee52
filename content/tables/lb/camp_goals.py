#!/usr/bin/env python3
"""camp_goals.py: writes the camp's goals of the chains A, B and C into goals.csv, 67 a chain.

The first round is in FIRST. Each later round asks for the same eight kinds of things, and for more of them.
"""
import csv
from pathlib import Path

TABLE = Path(__file__).with_name('goals.csv')
GOALS, ROUND = 67, 8
BREEDS = ('Crimson Grass Rock Rain Star Reed Honey Kite Butterfly Pegasus Green Moon Skeleton Spotted Wood Sharp '
          'Nature Tribal MidasDuck Sun Cosmos Ice Sentinal Life').split()

# Of category goals: objective, category, the icon, and the term that tells it.
CHESTS = 'Activate', 'TreasureChests', 'Chest_1', 'OpenChests'
BUSHES = 'HarvestFrom', 'Bushes', 'Bush_2', 'HarvestBushes'
FIVES = 'Match5Plus', 'ANY', '', 'MergeFive'
ROCKS = 'DestroyFromNoHP', 'LifelessRocks', 'Rock_1', 'BreakRocks'
COMBOS = 'MatchCombo', 'ANY', '', 'Combo'
ON_DEAD_LAND = 'HealDeadLandWithMatch', '', '', 'MergeOnDeadLand'
WORK = 'Work', 'ANY', 'Dragon_Crimson_1_Root', 'Work'
HARVEST = 'HarvestFrom', 'ANY', 'Dragon_Crimson_1_Root', 'Harvest'
LAND = 'HaveHealedLand', '', 'Life_Flower_1', 'LivingLand'
WITHERED = 'DieFromTimeout', 'ANY', 'Blowball_1', 'Wither'
WONDERS = 'Have', 'Wonders', 'Flower_5', 'Wonders'
HOMES = 'Have', 'MonsterHouse', 'MonsterHouse_1', 'Homes'

FIRST = {
    'A': [(thing, '') for thing in ('Flower_3', 'Tree_3', 'Bush_4', 'Mushroom_4', 'MonsterHouse_2', 'Tree_5',
                                    'Flower_5', 'Tree_7')],
    'B': [(CHESTS, 2), (BUSHES, 10), (FIVES, 9), (ROCKS, 6), (COMBOS, 15), (ON_DEAD_LAND, 8), (WORK, 2),
          (HARVEST, 150)],
    'C': [(LAND, cells) for cells in (120, 150, 180, 220, 270, 330, 400, 480)],
}

# How many things chain A asks for, from the second round on, which finds a camp that is full of them.
THINGS = 3, 2, 2, 2, 3, 4, 4, 4


def later(chain, number, place):
    """What a goal asks for after the first round, and how many of them: a little more each time."""
    more = 10 + number // 3
    if chain == 'A':
        return ('Flower_4', 'Shell_4', 'Bush_5', 'Mushroom_4', 'Rock_3', 'Tree_5', 'Life_Flower_3',
                'Blowball_3')[place], THINGS[number - 2]
    if chain == 'B':
        what, unit = ((CHESTS, 1), (BUSHES, 20), (FIVES, 5), (ROCKS, 1), (COMBOS, 2), (WITHERED, 1), (WORK, 1),
                      (HARVEST, 50))[place]
        return what, unit * more
    if number > GOALS // ROUND:
        return f'Dragon_{BREEDS[place]}_4_Root', 1
    if place in (3, 7):
        return (WONDERS, number + 6) if place == 3 else (HOMES, number // 2 + 3)
    breed, size = ((0, 2), (0, 3), (1, 2), None, (1, 3), (2, 2), (2, 3))[place]
    return f'Dragon_{BREEDS[3 * number - 6 + breed]}_{size}_Root', 2


def goal(chain, index):
    """A row of the table. Making a thing counts from the first of them on, having it from those that are there."""
    number, place = index // ROUND + 1, index % ROUND
    what, count = FIRST[chain][place] if number == 1 else later(chain, number, place)
    row = {'LevelID': 'Level_Home', 'Chain': chain, 'GoalID': f'{chain}_{index + 1}', 'Count': count}
    if isinstance(what, str):
        objective, text = 'Have' if chain == 'C' else 'Create', 'Create'
        row |= {'ObjectiveType': objective, 'ObjectTargetPrefabName': what, 'IconPrefab': what}
    else:
        row['ObjectiveType'], row['ObjectTargetCategory'], row['IconPrefab'], text = what
        objective = text
    row |= {'KeyText': f'Script/Goal_{objective}', 'KeyHelp': f'Script/Goal_{text}_Help'}
    if number > 1 or place > 4:  # there may be no dead land left, or no trees
        row['SkipCost'] = 5 * number
    if number > 1:
        row['OverrideStarIndex'] = 7 if index + 1 == GOALS else 6 if place == ROUND - 1 else (number + 1) // 2
    return row


def main():
    """The other rows stay as they are."""
    with TABLE.open(newline='', encoding='utf-8-sig') as file:
        reader = csv.DictReader(file)
        captions, rows = reader.fieldnames, list(reader)
    is_ours = [row['LevelID'] == 'Level_Home' and row['Chain'] in FIRST for row in rows]
    first = is_ours.index(True)
    others = [row for row, ours in zip(rows, is_ours) if not ours]
    others[first:first] = [goal(chain, index) for chain in FIRST for index in range(GOALS)]
    with TABLE.open('w', newline='', encoding='utf-8') as file:
        writer = csv.DictWriter(file, captions, lineterminator='\n')
        writer.writeheader()
        writer.writerows(others)


if __name__ == '__main__':
    main()
