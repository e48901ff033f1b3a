"""A database server that asks for the password in one of the usual ways, and prints what it is told.

asks_for_password.py WAY
Prints its port in one line, then "told ..." for each answer, decrypted if need be.
"""
import socket
import struct
import sys

from cryptography.hazmat.primitives import hashes, serialization
from cryptography.hazmat.primitives.asymmetric import padding, rsa

way = sys.argv[1].encode()
scramble = b"12345678901234567890"
key = rsa.generate_private_key(public_exponent=65537, key_size=2048)
public = key.public_key().public_bytes(serialization.Encoding.PEM, serialization.PublicFormat.SubjectPublicKeyInfo)


def packet(number, content):
    return struct.pack("<I", len(content))[:3] + bytes([number]) + content


def decrypted(message):
    oaep = padding.OAEP(mgf=padding.MGF1(algorithm=hashes.SHA1()), algorithm=hashes.SHA1(), label=None)
    return bytes(byte ^ scramble[i % 20] for i, byte in enumerate(key.decrypt(message, oaep)))


def hear(client):
    greeting = b"\x0a10.11.19-MariaDB\0" + struct.pack("<I", 1) + scramble[:8] + b"\0\x01\xa2" + b"\x2d\x02\0\x08\0\x15"
    client.sendall(packet(0, greeting + bytes(10) + scramble[8:] + b"\0mysql_native_password\0"))
    client.recv(4096)
    client.sendall(packet(2, b"\xfe" + way + b"\0" + scramble + b"\0"))
    while message := client.recv(4096):
        number, content = message[3] + 1, message[4:]
        print("told", decrypted(content) if len(content) == 256 else content, flush=True)
        if content in (b"\x01", b"\x02"):  # the client asks for the key
            client.sendall(packet(number, b"\x01" + public))
        elif len(content) == 32:  # a digest, which isn't enough
            client.sendall(packet(number, b"\x01\x04"))
        else:
            return


listener = socket.create_server(("127.0.0.1", 0))
print(listener.getsockname()[1], flush=True)
while True:
    client, _ = listener.accept()
    client.settimeout(2)
    try:
        hear(client)
    except OSError:
        pass
    client.close()
