# Somebody at the database's address who asks for the password in plain text, and writes down all that he is told.
import socket
import struct
import sys


def packet(number, content):
    return struct.pack("<I", len(content))[:3] + bytes([number]) + content


listener = socket.create_server(("127.0.0.1", 0))
print(listener.getsockname()[1], flush=True)
while True:
    client, _ = listener.accept()
    client.settimeout(2)
    greeting = b"\x0a10.11.19-MariaDB\0" + struct.pack("<I", 1) + b"12345678\0" + b"\x01\xa2" + b"\x2d\x02\0\x08\0\x15"
    client.sendall(packet(0, greeting + bytes(10) + b"123456789012\0\0mysql_native_password\0"))
    try:
        client.recv(4096)
        client.sendall(packet(2, b"\xfemysql_clear_password\0" + bytes(21)))
        print("told", client.recv(4096), flush=True)
    except OSError:
        pass
    client.close()
