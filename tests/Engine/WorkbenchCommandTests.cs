/*
 * Runs workbench commands in-process by name and checks their exit code and printed text: 0 for
 * help, 2 for an unknown option, 1 for a missing view or file. Both console streams are captured
 * together, so the tests do not depend on which one a command writes to.
 */
namespace Tests.EngineTests;

public sealed class WorkbenchCommandTests
{
    [Fact]
    public void ACommandWithTheOptionHelpOnlyPrintsItsUsage() => Assert.All(Commands.GetMethodsWithAttribute<CommandAttribute>(), command =>
        {
            var (usage, exitCode) = Run(command.Mark.Name, "--help");
            Assert.Equal((0, $"{command.Mark}"), (exitCode, usage.Trim()));
        });

    [Fact]
    public void AnUnknownOptionIsReportedAndTheCommandDoesNotRun()
    {
        var (output, exitCode) = Run("shot", "ShopPopup", "--scale", "2", "--langauge", "de");
        Assert.Equal(2, exitCode);
        Assert.Contains("--langauge", output.Split('\n')[0]);
    }

    [Theory]
    [InlineData("shot", "Nowhere")]
    [InlineData("sheet", "items/11_*", "nowhere/*")]
    [InlineData("play", "nowhere.txt")]
    [InlineData("keep", "nowhere")]
    public void AMissingViewOrFileIsReportedInOneLine(string command, params string[] arguments)
    {
        var (output, exitCode) = Run(command, arguments);
        Assert.Equal(1, exitCode);
        // The missing name is the last argument in each case, and the whole output must be a
        // single line containing it.
        Assert.Contains(arguments[^1], Assert.Single(output.Trim().Split('\n')));
    }

    private static (string Output, int ExitCode) Run(string name, params string[] arguments)
    {
        // The console writers are shared by the whole process, so they are restored even if the
        // command throws.
        var (standardOutput, standardError, output) = (Console.Out, Console.Error, new StringWriter());
        Console.SetOut(output);
        Console.SetError(output);
        try
        {
            var exitCode = Commands.FindCommand(name)!(new CommandArguments(arguments));
            return ($"{output}", exitCode);
        }
        finally
        {
            Console.SetOut(standardOutput);
            Console.SetError(standardError);
        }
    }
}
