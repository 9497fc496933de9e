#!/usr/bin/env python3
"""Plays a club through its first week and writes down what the club server answers, as replies.json beside this file.

    replies.py club-server            again after the server has learnt something new
"""
import json, subprocess, sys, tempfile, time
from datetime import datetime, timezone
from pathlib import Path

HERE = Path(__file__).resolve().parent
sys.path.append(str(HERE.parents[1] / "server"))
from program import ROOT, Client

MONDAY, DAY = datetime(2027, 1, 4, 8, tzinfo=timezone.utc).timestamp(), 86400
START = """/account/info /inventory/list /league/tacticslist /Shop/eventInfo /league_eventgame/getInfo /badge/info /pickup/getInfo
/minigamestar/getTable /minigamestar/getInfo /chipshop/getChipShop /mission/getSpecialMission /mission_guide/getGuideMission""".split()
MORE = """/dual/getInfo /dual/getRankingRewardInfo /league/getSeasonRecord /giftbox/getList /built/getMinigameInfo""".split()

replies = {}


def note(client, path, name=None, **fields):
    reply = client.ask(path, **fields)
    assert not isinstance(reply, int), f"{path}: {reply}"
    replies[name or path] = reply
    return reply


def play_day(client, info):
    playoff = info["league"]["gameType"] == 3
    for _ in range(12):
        if isinstance(client.ask("/league/beginGame", gameType=3 if playoff else 1, possession1=15, possession2=15, possession3=15, possession4=15), int):
            break
        rows = ",".join(f"{id},{9 - n // 2},{n % 3},{n % 4}" for n, id in enumerate(info["deck"]["main"] + info["deck"]["sub"]))
        path = "/league/endGamePlayoff" if playoff else "/league/endGame"
        note(client, path, win=1, score=80, score_opp=62, player=rows)


def draft(client):
    """Until the house is full: a full club is the slowest to read."""
    for _ in range(60):
        client.ask("/Shop/buyTreasureChest", boxId=3)
    for _ in range(4):
        for n, (player, bought, *_) in enumerate(client.ask("/Shop/list")["draft"]["list"], 1):
            client.ask("/Shop/buyDraftPlayer", slotId=n, itemId=player)


def main():
    with tempfile.TemporaryDirectory() as folder:
        clock = Path(folder) / "clock"
        at = lambda seconds: clock.write_text(str(round(MONDAY + seconds - time.time())))
        at(0)
        server = subprocess.Popen([sys.argv[1], "--assets", ROOT, "--data", folder, "--clock", clock, "--attached"],
                                  stdin=subprocess.PIPE, stdout=subprocess.PIPE)
        client = Client(int(server.stdout.readline()))
        client.found("Hoopers")
        for day in range(8):
            at(day * DAY)
            info = note(client, "/account/info", ("first", "", "", "", "", "", "playoffs", "")[day] or None)
            client.ask("/attendance/attendDaily")
            for house in range(1, 12):
                client.ask("/built/build", id=house)
            if day < 7:
                play_day(client, info)
            draft(client)

        note(client, "/dual/getOpponentInfo", number=2)
        client.ask("/dual/beginGame", index=2, possession1=15, possession2=15, possession3=15, possession4=15)
        note(client, "/dual/endGame", win=1, score=80, score_opp=62, player="")
        client.ask("/pickup/beginGame")
        note(client, "/pickup/endGame", win=1)
        note(client, "/ranking/getUserRanking", **{"from": 1, "to": 50})
        note(client, "/ranking/getMyUserRanking")
        note(client, "/league/getSeasonReward", league=6)
        for path in ("/league/getPrevRanking", "/league/getPlayInfo"):
            note(client, path, season=info["league"]["season"] - 1)
        note(client, "/minigamestar/beginGame", stage=1)
        for path in START + MORE:
            note(client, path)
        server.stdin.close()
        server.wait(10)
    lines = ",\n".join(f"{json.dumps(path)}: {json.dumps(reply, ensure_ascii=False, separators=(',', ':'))}" for path, reply in replies.items())
    (HERE / "replies.json").write_text("{\n" + lines + "\n}\n")


if __name__ == "__main__":
    main()
