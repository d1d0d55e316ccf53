using Tests.PacksTests;
using Tests.StartupTests;

namespace Tests.LeaderboardTests;

/// <summary>Several games use one leaderboard server over a real socket.</summary>
public sealed class LocalServerHostTests : IDisposable
{
    private readonly InMemoryServerFiles _files = new();
    private readonly int _port = PackHost.FindFreePort();
    private readonly List<string> _requests = [];
    private readonly List<string> _folders = [];
    private LocalServerHost? _host;

    public void Dispose()
    {
        _host?.Dispose();
        _folders.ForEach(folder => Directory.Delete(folder, recursive: true));
    }

    [Fact]
    public void TwoPlayersFindEachOtherOnTheServerAndCannotHaveTheSameName()
    {
        var (first, second) = (CreateFolder(), CreateFolder());
        using (var game = StartGame(first, seed: 1, level: 30))
        {
            StartServer();
            Assert.True(game.RunUntilCompleted(GetLeaderboard(game).Initialize()));
            Assert.True(ChangeName(game, "Rosie").IsSuccess);
            var secrets = DataFiles.ReadText("account.json")!;
            Assert.DoesNotContain(GetLeaderboard(game).LeaderboardEntity.token, string.Concat(game.LogMessages) + string.Concat(_requests));
            Assert.Contains(GetLeaderboard(game).LeaderboardEntity.token, secrets);
        }
        using (var game = StartGame(second, seed: 2, level: 20))
        {
            Assert.True(game.RunUntilCompleted(GetLeaderboard(game).Initialize()));
            Assert.Equal("key_username_already_taken", ChangeName(game, "rosie").ErrorTextKey);
            Assert.Equal("", GetLeaderboard(game).LeaderboardEntity.display_name);
            Assert.True(ChangeName(game, "Maisie").IsSuccess);
            Assert.Contains(GetLeaderboard(game).LeaderboardEntity.leaderboard_items!, row =>
                (row.display_name, row.level) == ("Rosie", 30)
            );
        }

        // The server stops, and starts again with the same files.
        _host!.Dispose();
        using (var game = StartGame(first, seed: 1, level: 30))
        {
            Assert.False(game.RunUntilCompleted(GetLeaderboard(game).Initialize()));
            Assert.True(GetLeaderboard(game).LeaderboardEntity.HasLeaderboards);
            StartServer();
            Assert.True(game.RunUntilCompleted(GetLeaderboard(game).Initialize()));
            Assert.Equal("Rosie", GetLeaderboard(game).LeaderboardEntity.display_name);
            Assert.Contains(GetLeaderboard(game).LeaderboardEntity.leaderboard_items!, row => row.display_name == "Maisie");
        }
    }

    [Fact]
    public async Task AClientThatSendsNothingDoesNotBlockOthers()
    {
        // The server reads the game's content, which needs an engine.
        using var bench = new HeadlessEngine();
        SynchronizationContext.SetSynchronizationContext(null);
        StartServer();
        using var silent = new System.Net.Sockets.TcpClient("127.0.0.1", _port);
        silent.GetStream().Write("POST /user/save HTTP/1.1\r\nHost: 127.0.0.1\r\nContent-Length: 9\r\n\r\n{"u8);

        using var client = new HttpClient();
        var other = await client.GetAsync($"http://127.0.0.1:{_port}/none").WaitAsync(TimeSpan.FromSeconds(8));
        Assert.Equal(404, (int)other.StatusCode);
    }

    [Fact]
    public async Task ARequestBodyOfUnknownLengthIsRefusedWhenItGetsTooLong()
    {
        using var bench = new HeadlessEngine();
        SynchronizationContext.SetSynchronizationContext(null);
        StartServer();
        using var client = new HttpClient();
        var request = new HttpRequestMessage(HttpMethod.Post, $"http://127.0.0.1:{_port}/user/save")
        {
            Content = new ByteArrayContent(new byte[39_000_000]),
        };
        request.Headers.TransferEncodingChunked = true;
        const int ContentTooLarge = 413;
        Assert.Equal(ContentTooLarge, (int)(await client.SendAsync(request)).StatusCode);
    }

    private static LeaderboardController GetLeaderboard(HeadlessGame game) => game.Master.LeaderboardController;

    private static MasterApiController.NameChangeResult ChangeName(HeadlessGame game, string name)
    {
        var result = game.RunUntilCompleted(GetLeaderboard(game).UpdateUserName(name));
        game.RunUntilCompleted(GetLeaderboard(game).RefreshLeaderboards());
        return result;
    }

    private string CreateFolder()
    {
        _folders.Add(Directory.CreateTempSubdirectory("ribbonroom").FullName);
        return _folders[^1];
    }

    private HeadlessGame StartGame(string folder, int seed, int level)
    {
        var game = new HeadlessGame(folder, seed);
        Settings.OverriddenValues["BackendAddress"] = $"http://127.0.0.1:{_port}";
        game.Start();
        game.User.Level = level;
        return game;
    }

    // A request blocks the game's thread, so the server needs a thread of its own.
    private void StartServer()
    {
        var now = Device.UtcNow;
        _host = new(_files.CreateServer(() => now), _port);
        var host = _host;
        new Thread(() => host.ServeRequests(_requests.Add)) { IsBackground = true }.Start();
    }
}
