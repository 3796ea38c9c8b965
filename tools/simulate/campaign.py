#!/usr/bin/env python3
"""Fights every battle of the campaign with a fitting team and prints how often it wins, and in how many turns.

tools/simulate/campaign.py [TIMES]    after tools/build normal simulate package
"""
import json
import pathlib
import subprocess
import sys
import tempfile

out = pathlib.Path(__file__).resolve().parents[2] / "out/normal"
times = sys.argv[1] if len(sys.argv) > 1 else "40"
database = json.loads((out / "package/Data/data/ProtoDB.json").read_text())
company = json.loads((out / "package/Data/data/CharacterIndex.json").read_text())["OwnableCharacters"]


def team(number, level):
    """Whom a player has by then: three at first, then four of those who are known, as strong as the enemies."""
    known = company[: min(3 + number // 3, len(company))]
    heroes = list(dict.fromkeys([known[0], known[-1], *known[1:]]))[:4]
    rank = min(max((level + 9) // 10, 1), 5)
    return [{"ID": f"h{i}", "ProtoID": hero, "Rank": rank, "Level": level} for i, hero in enumerate(heroes)]


battles = sorted(
    (id.endswith("_heroic"), id) for id in database["ScriptedBattle"] if id.startswith("battle_") and id[7].isdigit())
print(f"{'battle':20} {'level':>5} {'won':>5} {'turns':>6} {'fallen':>6}  team")
for number, (heroic, id) in enumerate(battles):
    battle = database["ScriptedBattle"][id]
    heroes = team(number, battle["EncounterCharacters"][0]["Level"])
    record = {
        "ID": id, "ScriptedBattle": id, "AttackerCharacters": heroes,
        "AttackerSuperteam": {"Heroes": [hero["ID"] for hero in heroes]},
        "DefenderCharacterData": battle["EncounterCharacters"], "DefenderSuperteam": {"Heroes": []},
        "Encounters": [{"DefenderStatusEffects": [], "Defenders": wave["Defenders"]} for wave in battle["Encounters"]],
    }
    with tempfile.NamedTemporaryFile("w", suffix=".json") as file:
        json.dump(record, file)
        file.flush()
        fought = subprocess.run([out / "simulate", "--battle", file.name, "--times", times], capture_output=True, text=True)
    if fought.returncode != 0:
        sys.exit(f"{id}: {fought.stderr}")
    result = json.loads(fought.stdout)
    won = 100 * result["conquered"] // result["battles"]
    print(f"{id:20} {heroes[0]['Level']:5} {won:4}% {result['turns']:6.1f} {result['deaths']:6.1f}  "
          + ", ".join(hero["ProtoID"] for hero in heroes))
