namespace Tests.EngineTests;

public sealed class CommandTests
{
    [Fact]
    public void ACommandThatIsAskedForHelpDoesNotRun() => Assert.All(Commands.GetMethodsWithAttribute<CommandAttribute>(), command =>
        {
            var (usage, exit) = Run(command.Mark.Name, "--help");
            Assert.Equal((0, $"{command.Mark}"), (exit, usage.Trim()));
        });

    [Fact]
    public void AWrongOptionIsNamedAndNothingRuns()
    {
        var (told, exit) = Run("shot", "ShopPopup", "--scale", "2", "--langauge", "de");
        Assert.Equal(2, exit);
        Assert.Contains("--langauge", told.Split('\n')[0]);
    }

    [Theory]
    [InlineData("shot", "Nowhere")]
    [InlineData("sheet", "items/11_*", "nowhere/*")]
    [InlineData("play", "nowhere.txt")]
    [InlineData("keep", "nowhere")]
    public void WhatDoesNotExistIsNamedInOneLine(string command, params string[] words)
    {
        var (told, exit) = Run(command, words);
        Assert.Equal(1, exit);
        Assert.Contains(words[^1], Assert.Single(told.Trim().Split('\n')));
    }

    private static (string Told, int Exit) Run(string name, params string[] words)
    {
        var (output, errors, told) = (Console.Out, Console.Error, new StringWriter());
        Console.SetOut(told);
        Console.SetError(told);
        try
        {
            var exit = Commands.FindCommand(name)!(new CommandArguments(words));
            return ($"{told}", exit);
        }
        finally
        {
            Console.SetOut(output);
            Console.SetError(errors);
        }
    }
}
