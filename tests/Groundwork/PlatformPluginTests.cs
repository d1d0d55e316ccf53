namespace Tests.GroundworkTests;

public sealed class PlatformPluginTests : IDisposable
{
    private readonly HeadlessEngine _bench = new() { ExpectedErrorText = "a test" };

    public void Dispose() => _bench.Dispose();

    /// <summary>Creating the plugin fails twice, then subscribing to its events fails once, and then it works.</summary>
    [Fact]
    public void APluginThatFailsIsCreatedAgainAfterAWhileAndEachErrorIsLoggedOnce()
    {
        int creationCount = 0;
        var plugin = new PlatformPlugin<string>(
            createPlugin: () => ++creationCount > 2 ? "lamp" : throw new IOException("a test"),
            subscribe: _ => Assert.True(creationCount > 3, "a test")
        );
        var results = new List<int>();
        for (int second = 0; second < 20; second++)
        {
            results.Add(plugin.CallAndLogErrors(lamp => lamp.Length));
            _bench.RunFor(1);
        }
        Assert.Equal(4, creationCount);
        Assert.Equal(0, results[1]);
        Assert.Equal("lamp".Length, results[^1]);
        Assert.Equal(2, _bench.ExpectedErrors.Count);
    }

    /// <summary>The time of the last attempt is measured from the start of the game.</summary>
    [Fact]
    public void AFailedPluginIsCreatedAtOnceAfterARestart()
    {
        var isBroken = true;
        var plugin = new PlatformPlugin<string>(() => isBroken ? throw new IOException("a test") : "lamp");
        _bench.RunFor(20);
        Assert.Equal(0, plugin.CallAndLogErrors(lamp => lamp.Length));
        isBroken = false;
        _bench.RestartProcess();
        Assert.Equal("lamp".Length, plugin.CallAndLogErrors(lamp => lamp.Length));
    }
}
