"""A database server that lets everybody in, and has one answer to all questions.

answers_anything.py COLUMNS ROWS VALUE
Prints its port in one line.
"""
import socket
import struct
import sys
import threading

scramble = b"12345678901234567890"
done = b"\0\0\0\x02\0\0\0"
end = b"\xfe\0\0\x02\0"
text = b"\xfd"
prepare, execute, close = 0x16, 0x17, 0x19
columns, rows, value = int(sys.argv[1]), int(sys.argv[2]), sys.argv[3].encode()


def sized(content):
    return (bytes([len(content)]) if len(content) < 251 else b"\xfc" + struct.pack("<H", len(content))) + content


def definitions(count, name):
    one = sized(b"def") + 3 * sized(b"") + 2 * sized(name) + b"\x0c\x2d\0\xff\xff\0\0" + text + bytes(5)
    return count * [one] + [end] if count else []


def answer(command, question):
    if command == prepare:
        asked = question.count(b"?")
        begin = b"\0" + struct.pack("<IHH", 1, columns, asked) + bytes(3)
        return [begin] + definitions(asked, b"?") + definitions(columns, b"column")
    if question.startswith(b"SET") or not columns:
        return [done]
    before = b"\0" + bytes((columns + 9) // 8) if command == execute else b""
    return [bytes([columns])] + definitions(columns, b"column") + rows * [before + columns * sized(value)] + [end]


def hear(client):
    incoming = client.makefile("rb")

    def message():
        head = incoming.read(4)
        return incoming.read(int.from_bytes(head[:3], "little")) if len(head) == 4 else b""

    def say(number, packets):
        client.sendall(b"".join(struct.pack("<I", len(content))[:3] + bytes([(number + i) % 256]) + content
                                for i, content in enumerate(packets)))

    greeting = b"\x0a10.11.19-MariaDB\0" + struct.pack("<I", 1) + scramble[:8] + b"\0\x8d\xa2" + b"\x2d\x02\0\x08\0\x15"
    say(0, [greeting + bytes(10) + scramble[8:] + b"\0mysql_native_password\0"])
    message()
    say(2, [done])
    while asked := message():
        if asked[0] != close:
            say(1, answer(asked[0], asked[1:]))


def serve(client):
    try:
        hear(client)
    except OSError:
        pass
    client.close()


listener = socket.create_server(("127.0.0.1", 0))
print(listener.getsockname()[1], flush=True)
while True:
    threading.Thread(target=serve, args=[listener.accept()[0]], daemon=True).start()
