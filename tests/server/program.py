#!/usr/bin/env python3
"""Tries the club server as a program, over HTTP and with the options that the game uses: a new club, refusals, strangers who
would keep it busy, the end with its input.

    program.py club-server
"""
import http.client, json, socket, subprocess, sys, tempfile
from pathlib import Path
from urllib.parse import urlencode

ROOT = Path(__file__).resolve().parents[2]


class Client:
    def __init__(self, port):
        self.http, self.session, self.count = http.client.HTTPConnection("127.0.0.1", port, timeout=3), "", 0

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


def begin(folder):
    server = subprocess.Popen([sys.argv[1], "--assets", ROOT, "--data", folder, "--attached"], stdin=subprocess.PIPE, stdout=subprocess.PIPE)
    return server, Client(int(server.stdout.readline()))


def main():
    with tempfile.TemporaryDirectory() as folder:
        clubs = Path(folder, "clubs")
        clubs.touch()  # where a folder can't be made then
        server, client = begin(clubs)
        assert client.post("/checkVersion") == 109, "it says that it can't write there"
        clubs.unlink()
        assert client.found("Hoopers")["player"]["list"], "and does once it can"
        second, guest = begin(clubs)
        assert guest.post("/checkVersion") == 109, "one server at a time works on the clubs"
        server.stdin.close()
        assert server.wait(10) == 0
        assert not Path(clubs, "clubs.db-wal").stat().st_size, "at rest all stands in one file"
        assert guest.post("/checkVersion") != 109, "the other one takes over"
        second.stdin.close()
        assert second.wait(10) == 0

    with tempfile.TemporaryDirectory() as folder:
        server, client = begin(folder)
        assert client.found("Hoopers")["player"]["list"], "a club with players"
        assert client.ask("/player/sell", itemId=24) == 3001, "players of the line-up stay"
        assert client.post("/account/info", sessionKey="nobody") == 105

        def page(address):
            client.http.request("GET", address)
            return client.http.getresponse().read().decode()

        assert "Datenschutz" in page("/privacy?language=DE")
        for other in ["../server/data/x", "X" * 7000]:
            assert "Terms of service" in page("/terms?language=" + other), "nothing but languages names a file"

        slow = [Client(client.http.port) for _ in range(70)]
        for stranger in slow:
            stranger.http.timeout = 3
            assert stranger.post("/checkVersion") == {}, "slow clients keep nobody waiting"
            stranger.http.sock.sendall(b"POST ")

        def memory():  # the most that the server has taken, in KB
            return next(int(line.split()[1]) for line in open(f"/proc/{server.pid}/status") if line.startswith("VmHWM"))

        def is_cut_off(start, more):
            """Whether the server ends a request before 50 MB of it have come."""
            stranger = socket.create_connection(("127.0.0.1", client.http.port))
            try:
                stranger.sendall(start)
                for _ in range(50):
                    stranger.sendall(more * (1_000_000 // len(more)))
            except ConnectionError:
                return True
            return False

        before, form = memory(), b"POST /checkVersion HTTP/1.1\r\n"
        for start, more in [(b"POST /", b"x"), (form + b"A: ", b"x"), (form, b"A: b\r\n"), (form + b"Content-Length: 50000000\r\n\r\n", b"x")]:
            assert is_cut_off(start, more), start
        assert memory() < before + 20_000, f"endless requests take no room: {before} to {memory()} KB"
        assert Client(client.http.port).post("/checkVersion") == {}
        server.stdin.close()
        assert server.wait(10) == 0, "ends with its input"


if __name__ == "__main__":
    main()
