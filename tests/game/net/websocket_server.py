"""A web-socket server for the tests: it answers with what the text asks for."""
import asyncio
import websockets


async def serve(socket):
    async for message in socket:
        if isinstance(message, bytes):
            await socket.send(message[::-1])
        elif message == "fragments":
            await socket.send(["ab", "cd", "", "e"])
        elif message == "ping":
            await asyncio.wait_for(await socket.ping(b"are you there"), 5)
            await socket.send("pong came")
        elif message == "many":
            for number in range(100):
                await socket.send(str(number))
        elif message.startswith("large"):
            await socket.send("x" * int(message.split()[1]))
        elif message == "close":
            await socket.close(1000, "bye")
        else:
            await socket.send(getattr(socket, "request", socket).path + " " + message)


async def serve_and_tell(socket):
    await serve(socket)
    print("closed", socket.close_code, socket.close_reason, flush=True)


async def main():
    async with websockets.serve(serve_and_tell, "127.0.0.1", 0, compression=None) as server:
        print(server.sockets[0].getsockname()[1], flush=True)
        await asyncio.Future()


asyncio.run(main())
