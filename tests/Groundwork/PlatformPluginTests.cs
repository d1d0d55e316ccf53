namespace Tests.GroundworkTests;

public sealed class PluggedTests : IDisposable
{
    private readonly HeadlessEngine _bench = new() { ExpectedErrorText = "a test" };

    public void Dispose() => _bench.Dispose();

    /// <summary>Some parts are asked in every frame, and take long to be made.</summary>
    [Fact]
    public void APartThatFailsIsMadeAnewNowAndThenAndItsFailureToldOnce()
    {
        int made = 0;
        var lamp = new PlatformPlugin<string>(
            () => ++made > 2 ? "lamp" : throw new IOException("a test"),
            _ => Assert.True(made > 3, "a test")
        );
        var answers = new List<int>();
        for (int second = 0; second < 20; second++)
        {
            answers.Add(lamp.CallAndLogErrors(part => part.Length));
            _bench.RunFor(1);
        }
        Assert.Equal((4, 0, 4), (made, answers[1], answers[^1]));
        Assert.Equal(2, _bench.ExpectedErrors.Count);
    }

    /// <summary>Its clock begins at 0.</summary>
    [Fact]
    public void TheNextGameOfTheSameRunNeedNotWaitForTheLastOnesNextTry()
    {
        var isBroken = true;
        var lamp = new PlatformPlugin<string>(() => isBroken ? throw new IOException("a test") : "lamp");
        _bench.RunFor(20);
        Assert.Equal(0, lamp.CallAndLogErrors(part => part.Length));
        isBroken = false;
        _bench.RestartProcess();
        Assert.Equal(4, lamp.CallAndLogErrors(part => part.Length));
    }
}
