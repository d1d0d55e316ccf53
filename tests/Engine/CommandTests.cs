namespace Tests.EngineTests;

public sealed class CommandTests
{
    [Fact]
    public void ACommandThatIsAskedForHelpDoesNotRun()
    {
        var command = Commands.Find("reports")!;
        Assert.Equal(0, command(new Arguments([])));
        Assert.Equal(2, command(new Arguments(["--help"])));
    }
}
