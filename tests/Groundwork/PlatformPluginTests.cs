namespace Tests.GroundworkTests;

public sealed class PlatformPluginTests : IDisposable
{
    private readonly HeadlessEngine _engine = new() { ExpectedErrorText = "a test" };

    public void Dispose() => _engine.Dispose();

    [Fact]
    public void AFailedPluginIsRetriedAfterAWhileAndLogsEachErrorOnce()
    {
        int creationCount = 0;
        var plugin = new PlatformPlugin<string>(
            createPlugin: () =>
            {
                creationCount++;
                return creationCount is 1 or 2 ? throw new IOException("a test") : "lamp";
            },
            subscribe: _ =>
            {
                if (creationCount == 3)
                    throw new InvalidOperationException("a test");
            }
        );
        var results = new List<int>();
        for (int second = 0; second < 20; second++)
        {
            results.Add(plugin.CallPluginAndLogErrors(lamp => lamp.Length));
            _engine.RunFor(1);
        }
        // The fourth attempt succeeds.
        Assert.Equal(4, creationCount);
        Assert.Equal(0, results[1]);
        Assert.Equal("lamp".Length, results[^1]);
        // The error of the first two attempts is logged once.
        Assert.Equal(2, _engine.ExpectedErrors.Count);
    }

    /// <summary>
    /// The plugin remembers when it failed, in seconds since the start of the game. After a restart, this time must be ignored.
    /// </summary>
    [Fact]
    public void ARestartRetriesAFailedPluginImmediately()
    {
        var isBroken = true;
        var plugin = new PlatformPlugin<string>(() => isBroken ? throw new IOException("a test") : "lamp");
        _engine.RunFor(20);
        Assert.Equal(0, plugin.CallPluginAndLogErrors(lamp => lamp.Length));
        isBroken = false;
        _engine.RestartProcess();
        Assert.Equal("lamp".Length, plugin.CallPluginAndLogErrors(lamp => lamp.Length));
    }
}
