"""An SFTP and an FTP server on free ports of this machine, with one account, for one folder.

upload_server.py FOLDER USER PASSWORD
Prints its ports and the fingerprint of its key in one line. The SFTP server breaks the connection once a file
grows beyond the number of bytes that FOLDER/.limit names. It never answers the request that FOLDER/.silence
names: "open", "write" or "rename".
"""
import asyncio
import logging
import pathlib
import sys
import warnings

warnings.simplefilter("ignore")
import asyncssh
from pyftpdlib.authorizers import DummyAuthorizer
from pyftpdlib.handlers import FTPHandler
from pyftpdlib.ioloop import IOLoop
from pyftpdlib.servers import ThreadedFTPServer

folder, user, password = sys.argv[1:]


class Account(asyncssh.SSHServer):
    def password_auth_supported(self):
        return True

    def validate_password(self, username, typed):
        return (username, typed) == (user, password)


class Files(asyncssh.SFTPServer):
    def __init__(self, channel):
        super().__init__(channel, chroot=folder)

    async def silence(self, request):
        silent = pathlib.Path(folder, ".silence")
        if silent.exists() and silent.read_text() == request:
            await asyncio.Event().wait()

    async def open(self, *arguments):
        await self.silence("open")
        return super().open(*arguments)

    async def rename(self, *arguments):
        await self.silence("rename")
        return super().rename(*arguments)

    async def write(self, file, offset, data):
        await self.silence("write")
        limit = pathlib.Path(folder, ".limit")
        if limit.exists() and offset + len(data) > int(limit.read_text()):
            self.connection.abort()
            return 0
        return super().write(file, offset, data)


async def main():
    key = asyncssh.generate_private_key("ssh-ed25519")
    sftp = await asyncssh.listen("127.0.0.1", 0, server_host_keys=[key], server_factory=Account, sftp_factory=Files)
    authorizer = DummyAuthorizer()
    authorizer.add_user(user, password, folder, perm="elradfmw")
    FTPHandler.authorizer = authorizer
    ftp = ThreadedFTPServer(("127.0.0.1", 0), FTPHandler, ioloop=IOLoop())
    print(sftp.sockets[0].getsockname()[1], ftp.address[1], key.get_fingerprint(), flush=True)
    await asyncio.get_running_loop().run_in_executor(None, ftp.serve_forever)


logging.disable()
asyncio.run(main())
