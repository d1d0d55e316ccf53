/*
 * Runs whole headless games against a LocalServerHost over HTTP on this machine, and also sends it
 * raw and oversized requests. StartServer builds a server on the in-memory files and serves it on
 * a background thread, so a second call after the host is disposed restarts the server with the
 * accounts it had before. StartGame starts a game that uses the same port, and the helpers run its
 * sign-in and rename tasks to their end. A HeadlessGame must exist before StartServer is called,
 * because the server reads the game's content.
 */
using Tests.PacksTests;
using Tests.StartupTests;

namespace Tests.LeaderboardTests;

public sealed class LocalServerHostTests : IDisposable
{
    private readonly InMemoryServerFiles _files = new();
    private readonly int _port = FreePort.Find();
    private readonly List<string> _requestLog = [];
    private readonly List<string> _gameSaveFolders = [];
    private LocalServerHost? _host;

    public void Dispose()
    {
        // The host is still null if a test fails before it starts the server.
        _host?.Dispose();
        _gameSaveFolders.ForEach(folder => Directory.Delete(folder, recursive: true));
    }

    [Fact]
    public void TwoPlayersFindEachOtherOnTheServerEvenAfterItRestarts()
    {
        var (rosiesFolder, maisiesFolder) = (CreateGameFolder(), CreateGameFolder());
        using (var rosiesGame = StartGame(rosiesFolder, seed: 1, playerLevel: 30))
        {
            StartServer();
            Assert.True(SignIn(rosiesGame));
            Assert.True(ChangePlayerName(rosiesGame, "Rosie").IsSuccess);
            AssertTokenIsOnlyInAccountFile(rosiesGame);
        }
        using (var maisiesGame = StartGame(maisiesFolder, seed: 2, playerLevel: 20))
        {
            Assert.True(SignIn(maisiesGame));
            // Only the case differs from Rosie's name, so the server must compare names without
            // regard to case.
            AssertNameIsTaken(maisiesGame, "rosie");
            Assert.True(ChangePlayerName(maisiesGame, "Maisie").IsSuccess);
            var rosie = GetBackendAccount(maisiesGame).LeaderboardEntity.leaderboard_items!.Single(row => row.display_name == "Rosie");
            Assert.Equal(30, rosie.level);
        }

        // Only the host goes away. The accounts stay in _files, from which the next StartServer
        // call builds its server.
        _host!.Dispose();
        using (var rosiesGame = StartGame(rosiesFolder, seed: 1, playerLevel: 30))
        {
            // Without a server the sign-in fails, but the leaderboards must still count as loaded.
            // The same running game then signs in once the server is back.
            Assert.False(SignIn(rosiesGame));
            Assert.True(GetBackendAccount(rosiesGame).LeaderboardEntity.AreLeaderboardsLoaded);
            StartServer();
            Assert.True(SignIn(rosiesGame));
            Assert.Equal("Rosie", GetBackendAccount(rosiesGame).LeaderboardEntity.display_name);
            Assert.Contains(GetBackendAccount(rosiesGame).LeaderboardEntity.leaderboard_items!, row => row.display_name == "Maisie");
        }

        static bool SignIn(HeadlessGame game) => game.RunUntilCompleted(GetBackendAccount(game).SignInAndRefreshLeaderboards());

        static void AssertNameIsTaken(HeadlessGame game, string name)
        {
            Assert.Equal("key_username_already_taken", ChangePlayerName(game, name).ErrorTextKey);
            // ChangePlayerName has refreshed the leaderboards by now, so a name that was stored in
            // spite of the error would show up here.
            Assert.Equal("", GetBackendAccount(game).LeaderboardEntity.display_name);
        }

        void AssertTokenIsOnlyInAccountFile(HeadlessGame game)
        {
            var token = GetBackendAccount(game).LeaderboardEntity.token;
            Assert.Contains(token, PlayerDataFiles.ReadText("account.json")!);
            Assert.DoesNotContain(token, string.Concat(game.LogMessages) + string.Concat(_requestLog));
        }
    }

    [Fact]
    public async Task AClientThatSendsOnlyAPartOfItsRequestDoesNotBlockOthers()
    {
        // The server reads the game's content, which needs an engine.
        using var game = new HeadlessGame();
        ResetSynchronizationContext();
        StartServer();
        // The connection stays open until the test ends, so the server is still waiting for the
        // other eight bytes when the second client calls.
        using var silentClient = new System.Net.Sockets.TcpClient("127.0.0.1", _port);
        // The request announces nine bytes, but contains only one.
        silentClient.GetStream().Write("POST /user/save HTTP/1.1\r\nHost: 127.0.0.1\r\nContent-Length: 9\r\n\r\n{"u8);

        using var otherClient = new HttpClient();
        // The time limit turns a blocked server into a failed test instead of one that hangs.
        var response = await otherClient.GetAsync($"http://127.0.0.1:{_port}/unknown-path").WaitAsync(TimeSpan.FromSeconds(8));
        const int NotFound = 404;
        Assert.Equal(NotFound, (int)response.StatusCode);
    }

    [Fact]
    public async Task ARequestBodyOfUnknownLengthIsRefusedWhenItGetsTooLong()
    {
        using var game = new HeadlessGame();
        ResetSynchronizationContext();
        StartServer();
        const int TooManyBytes = 39_000_000,
            ContentTooLarge = 413;
        using var client = new HttpClient();
        var request = new HttpRequestMessage(HttpMethod.Post, $"http://127.0.0.1:{_port}/user/save")
        {
            Content = new ByteArrayContent(new byte[TooManyBytes]),
        };
        // Chunked encoding sends no Content-Length, so the server can't refuse the request by its
        // header and must count the bytes while it reads them.
        request.Headers.TransferEncodingChunked = true;
        Assert.Equal(ContentTooLarge, (int)(await client.SendAsync(request)).StatusCode);
    }

    private static BackendAccountController GetBackendAccount(HeadlessGame game) => game.GameRoot.BackendAccountController;

    private static BackendClient.NameChangeResult ChangePlayerName(HeadlessGame game, string name)
    {
        var result = game.RunUntilCompleted(GetBackendAccount(game).ChangePlayerName(name));
        game.RunUntilCompleted(GetBackendAccount(game).RefreshLeaderboards());
        return result;
    }

    private string CreateGameFolder()
    {
        _gameSaveFolders.Add(Directory.CreateTempSubdirectory("ribbonroom").FullName);
        return _gameSaveFolders[^1];
    }

    private HeadlessGame StartGame(string folder, int seed, int playerLevel)
    {
        var game = new HeadlessGame(folder, seed);
        AppSettings.SettingOverridesByName["BackendAddress"] = $"http://127.0.0.1:{_port}";
        game.Start();
        // The level must be set before the sign-in that reports it. Maisie's leaderboard later
        // shows Rosie at level 30.
        game.User.Level = playerLevel;
        return game;
    }

    /// <summary>The engine runs the code after an await in its next frame, but these tests run no frames.</summary>
    private static void ResetSynchronizationContext() => SynchronizationContext.SetSynchronizationContext(null);

    // A request blocks the game's thread.
    private void StartServer()
    {
        // The time is read once on the test's thread, so the server's clock stands still until the
        // next start.
        var now = Device.UtcNow;
        _host = new(_files.CreateServer(() => now), _port);
        // The thread keeps its own reference, because _host points to another host after a
        // restart.
        var host = _host;
        new Thread(() => host.ServeRequests(_requestLog.Add)) { IsBackground = true }.Start();
    }
}
