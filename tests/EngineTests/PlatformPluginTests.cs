namespace Tests.EngineTests;

public sealed class PlatformPluginTests : IDisposable
{
    private readonly HeadlessEngine _engine = new() { ExpectedErrorText = "a test" };

    public void Dispose() => _engine.Dispose();

    /// <summary>The attempts 1 and 2 cannot create the plugin, attempt 3 cannot subscribe to it, and attempt 4 succeeds.</summary>
    [Fact]
    public void AFailedPluginIsRetriedAfterAWhileAndLogsEachErrorOnce()
    {
        const int SuccessfulAttempt = 4,
            ResultWithoutPlugin = 0,
            DifferentErrors = 2;
        int attempt = 0;
        var plugin = new PlatformPlugin<string>(
            createPlugin: () =>
            {
                attempt++;
                return attempt is 1 or 2 ? throw new IOException("a test") : "lamp";
            },
            subscribe: _ =>
            {
                if (attempt == 3)
                    throw new InvalidOperationException("a test");
            }
        );
        var resultsOfEachSecond = new List<int>();
        for (int second = 0; second < 20; second++)
        {
            resultsOfEachSecond.Add(plugin.CallPluginAndLogErrors(lamp => lamp.Length));
            _engine.RunFor(1);
        }
        Assert.Equal(SuccessfulAttempt, attempt);
        // The plugin is called every second, but retried only every three seconds.
        Assert.All(resultsOfEachSecond.Take(SuccessfulAttempt), result => Assert.Equal(ResultWithoutPlugin, result));
        Assert.Equal("lamp".Length, resultsOfEachSecond[^1]);
        Assert.Equal(DifferentErrors, _engine.LoggedExpectedErrors.Count);
    }

    /// <summary>The time of the next attempt is measured from the start of the game, so it is invalid after a restart.</summary>
    [Fact]
    public void ARestartRetriesAFailedPluginImmediately()
    {
        var isBroken = true;
        var plugin = new PlatformPlugin<string>(() => isBroken ? throw new IOException("a test") : "lamp");
        const int SecondsBeforeFirstAttempt = 20,
            ResultWithoutPlugin = 0;
        _engine.RunFor(SecondsBeforeFirstAttempt);
        Assert.Equal(ResultWithoutPlugin, plugin.CallPluginAndLogErrors(lamp => lamp.Length));
        isBroken = false;
        _engine.SimulateProcessRestart();
        Assert.Equal("lamp".Length, plugin.CallPluginAndLogErrors(lamp => lamp.Length));
    }
}
