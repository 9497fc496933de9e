#!/usr/bin/env python3
"""Tries the club server as a program: over HTTP, with the options that the game uses.

    program.py club-server            a new club, a refusal, the end with its input
    program.py club-server --load 10  twenty clubs at once for so many seconds: requests a second and how long they took
"""
import http.client, json, subprocess, sys, tempfile, time
from multiprocessing import Pool
from pathlib import Path
from urllib.parse import urlencode

ROOT = Path(__file__).resolve().parents[2]
CLUBS, RATE = 20, 27       # requests a second of each club


class Client:
    def __init__(self, port):
        self.http, self.session, self.count = http.client.HTTPConnection("127.0.0.1", port), "", 0

    def post(self, path, **fields):
        """The reply, or the code of a refusal."""
        self.http.request("POST", "/wubnacopheglitsamr" + path, urlencode(fields), {"Content-Type": "application/x-www-form-urlencoded"})
        response = self.http.getresponse()
        text = response.read().decode()
        return json.loads(text) if response.status == 200 else int(text)

    def ask(self, path, **fields):
        self.count += 1
        return self.post(path, **fields, sessionKey=self.session, reqseq=self.count)

    def found(self, nick):
        keys = self.post("/account/create", nick=nick)
        self.session = self.post("/account/login", **keys)["sessionKey"]
        self.ask("/player/addNewPlayer", list="1,2,3,1,4")
        return self.post("/account/info", sessionKey=self.session)


def play(job):
    port, number, seconds = job
    client, times = Client(port), []
    client.found(f"LOAD{number:02}")
    steps = [("/league/income", {"goal": 1}), ("/player/levelUpCount", {"itemId": 24, "count": 1}), ("/league/getRanking", {}),
             ("/giftbox/getGiftCount", {}), ("/built/getAllCoin", {"bWatchAd": 0})]
    begin = time.time()
    while time.time() < begin + seconds:
        path, fields = steps[len(times) % len(steps)]
        start = time.time()
        assert isinstance(client.ask(path, **fields), dict), path
        times.append(time.time() - start)
        time.sleep(max(0, begin + len(times) / RATE - time.time()))
    return times


def main():
    program, load = sys.argv[1], int(sys.argv[3]) if "--load" in sys.argv else 0
    with tempfile.TemporaryDirectory() as folder:
        server = subprocess.Popen([program, "--assets", ROOT, "--data", folder, "--attached"], stdin=subprocess.PIPE, stdout=subprocess.PIPE)
        port = int(server.stdout.readline())
        if load:
            with Pool(CLUBS) as pool:
                times = sorted(t for part in pool.map(play, [(port, n, load) for n in range(CLUBS)]) for t in part)
            print(f"{len(times) / load:.0f} requests a second; half took up to {times[len(times) // 2] * 1000:.1f} ms,"
                  f" 99 of 100 up to {times[len(times) * 99 // 100] * 1000:.1f} ms")
        else:
            client = Client(port)
            assert client.found("Hoopers")["player"]["list"], "a club with players"
            assert client.ask("/player/sell", itemId=24) == 3001, "players of the line-up stay"
            assert client.post("/account/info", sessionKey="nobody") == 105
        server.stdin.close()
        assert server.wait(10) == 0, "ends with its input"


if __name__ == "__main__":
    main()
