/*
 * Lets games and plain network clients talk to a town server through a port of this machine. Open
 * points a game at that port, and Serve starts a server there on its own thread. The files and the
 * port stay the same throughout a test, so a server can be closed and replaced without the players
 * losing their accounts. A folder stands for one player's device: opening it again continues her
 * game.
 */
using Tests.PacksTests;
using Tests.StartupTests;

namespace Tests.LeaderboardTests;

/// <summary>Games that meet on a server, over a real socket.</summary>
public sealed class TownHostTests : IDisposable
{
    private readonly InMemoryServerFiles _files = new();
    private readonly int _port = PackHost.FreePort();
    private readonly List<string> _requests = [];
    private readonly List<string> _folders = [];
    private LocalServerHost? _host;

    public void Dispose()
    {
        _host?.Dispose();
        _folders.ForEach(folder => Directory.Delete(folder, recursive: true));
    }

    [Fact]
    public void Two_players_find_each_other_and_the_second_Rosie_has_to_find_another_name()
    {
        var (first, second) = (NewFolder(), NewFolder());
        using (var game = Open(first, seed: 1, level: 30))
        {
            Serve();
            Assert.True(game.RunUntilCompleted(Town(game).Initialize()));
            Assert.True(Rename(game, "Rosie").IsSuccess);
            var secrets = DataFiles.ReadText("account.json")!;
            // The token may be stored on the device but must not show up in the log or in the
            // recorded requests.
            Assert.DoesNotContain(Town(game).LeaderboardEntity.token, string.Concat(game.LogMessages) + string.Concat(_requests));
            Assert.Contains(Town(game).LeaderboardEntity.token, secrets);
        }
        using (var game = Open(second, seed: 2, level: 20))
        {
            Assert.True(game.RunUntilCompleted(Town(game).Initialize()));
            // "rosie" differs from the first player's name only in its capital, and that is not
            // enough to make it free.
            Assert.Equal("key_username_already_taken", Rename(game, "rosie").ErrorTextKey);
            Assert.Equal("", Town(game).LeaderboardEntity.display_name);
            Assert.True(Rename(game, "Maisie").IsSuccess);
            // The first game is closed by now, so her row comes from the server.
            Assert.Contains(Town(game).LeaderboardEntity.leaderboard_items!, row => (row.display_name, row.level) == ("Rosie", 30));
        }

        // The server is closed and opened again on the same files.
        _host!.Dispose();
        using (var game = Open(first, seed: 1, level: 30))
        {
            // With no server listening, signing in fails, but the leaderboards from the earlier
            // session must still be there.
            Assert.False(game.RunUntilCompleted(Town(game).Initialize()));
            Assert.True(Town(game).LeaderboardEntity.HasLeaderboards);
            Serve();
            Assert.True(game.RunUntilCompleted(Town(game).Initialize()));
            Assert.Equal("Rosie", Town(game).LeaderboardEntity.display_name);
            Assert.Contains(Town(game).LeaderboardEntity.leaderboard_items!, row => row.display_name == "Maisie");
        }
    }

    [Fact]
    public async Task A_silent_client_keeps_nobody_waiting_and_a_body_without_a_length_has_its_limit_too()
    {
        // The game's own content is read on a bench.
        using var bench = new HeadlessEngine();
        // Without a context, the code after each await continues on the thread pool and needs
        // nobody to pump it.
        SynchronizationContext.SetSynchronizationContext(null);
        Serve();
        using var silent = new System.Net.Sockets.TcpClient("127.0.0.1", _port);
        // Announces nine bytes and sends one, so the server is left expecting the rest of the
        // body.
        silent.GetStream().Write("POST /user/save HTTP/1.1\r\nHost: 127.0.0.1\r\nContent-Length: 9\r\n\r\n{"u8);

        using var client = new HttpClient();
        // If the silent client held up the server, this would end in a timeout after eight
        // seconds.
        var other = await client.GetAsync($"http://127.0.0.1:{_port}/none").WaitAsync(TimeSpan.FromSeconds(8));
        Assert.Equal(404, (int)other.StatusCode);
        var endless = new HttpRequestMessage(HttpMethod.Post, $"http://127.0.0.1:{_port}/user/save")
        {
            Content = new ByteArrayContent(new byte[39_000_000]),
        };
        // Chunked sending omits the length, so the server can notice the excess only while
        // reading.
        endless.Headers.TransferEncodingChunked = true;
        Assert.Equal(413, (int)(await client.SendAsync(endless)).StatusCode);
    }

    private static LeaderboardController Town(HeadlessGame game) => game.Master.LeaderboardController;

    private static MasterApiController.NameChangeResult Rename(HeadlessGame game, string name)
    {
        // The refresh comes after the renaming so that the rows take in the new name, but the
        // result returned is that of the renaming.
        var result = game.RunUntilCompleted(Town(game).UpdateUserName(name));
        game.RunUntilCompleted(Town(game).RefreshLeaderboard());
        return result;
    }

    private string NewFolder()
    {
        _folders.Add(Directory.CreateTempSubdirectory("ribbonroom").FullName);
        return _folders[^1];
    }

    private HeadlessGame Open(string folder, int seed, int level)
    {
        var game = new HeadlessGame(folder, seed);
        Settings.Overrides["BackendAddress"] = $"http://127.0.0.1:{_port}";
        game.Start();
        game.User.Level = level;
        return game;
    }

    // In virtual time a request blocks the game's thread, so the server has one of its own.
    private void Serve()
    {
        // The time is read once, so this server's clock stands still.
        var now = Device.UtcNow;
        _host = new(_files.CreateServer(() => now), _port);
        // The thread may begin later, and the local variable ties it to this host even if the
        // field has changed by then.
        var host = _host;
        new Thread(() => host.ServeRequests(_requests.Add)) { IsBackground = true }.Start();
    }
}
