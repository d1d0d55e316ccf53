/*
 * Runs developer commands inside the test process and checks their exit codes and printed text.
 * The tests go through RunCommand, which collects standard output and errors in one text, so an
 * assertion doesn't depend on the stream used. Two tests take their commands from the
 * CommandAttribute marks, so a newly marked command is checked without a change here.
 */
using System.Text.RegularExpressions;

namespace Tests.WorkbenchTests;

public sealed class DeveloperCommandTests
{
    [Fact]
    public void ACommandWithTheOptionHelpOnlyPrintsItsUsage() =>
        Assert.All(DevCommandLine.GetMethodsWithAttribute<CommandAttribute>(), command =>
        {
            var (usage, exitCode) = RunCommand(command.Mark.Name, "--help");
            Assert.Equal(SuccessExitCode, exitCode);
            Assert.Equal($"{command.Mark}", usage.Trim());
        });

    [Fact]
    public void AnUnknownOptionIsReportedAndTheCommandDoesNotRun()
    {
        // The typo is deliberate: spelled correctly, the option would no longer test this case.
        const string MisspelledOption = "--langauge";
        var (output, exitCode) = RunCommand("shot", "ShopPopup", "--scale", "2", MisspelledOption, "de");
        Assert.Equal(UsageErrorExitCode, exitCode);
        var firstLine = output.Split('\n')[0];
        Assert.Contains(MisspelledOption, firstLine);
    }

    /// <summary>
    /// The missing name has to be the last argument of each row, because the test looks for
    /// arguments[^1] in the output.
    /// </summary>
    [Theory]
    [InlineData("shot", "Nowhere")]
    [InlineData("sheet", "items/11_*", "nowhere/*")]
    [InlineData("play", "nowhere.txt")]
    [InlineData("keep", "nowhere")]
    public void AMissingViewOrFileIsReportedInOneLine(string command, params string[] arguments)
    {
        var (output, exitCode) = RunCommand(command, arguments);
        Assert.Equal(ErrorExitCode, exitCode);
        var missingViewOrFile = arguments[^1];
        Assert.Contains(missingViewOrFile, Assert.Single(output.Trim().Split('\n')));
    }

    [Fact]
    public void HelpExplainsEveryArgumentAndOption() => Assert.All(DevCommandLine.GetMethodsWithAttribute<CommandAttribute>(), command =>
        {
            var lines = RunCommand("help", command.Mark.Name).Output.Split('\n');
            var usage = lines[0];
            // Only a word directly after an opening bracket counts as an option: "[--scale N]"
            // gives "--scale".
            var options = Regex.Matches(usage, @"(?<=\[)-[\w-]+").Select(option => option.Value);
            // A repeatable argument such as "VIEW..." is looked up as "VIEW".
            var arguments = command.Mark.RequiredArguments.Select(word => word.TrimEnd('.'));
            // The explanations start in the third line.
            var explainedWords = lines.Skip(2).Select(line => line.Trim().Split(' ')[0]);
            // The first set is the required one. Further words in the explanations, such as the
            // empty one from a blank line, do no harm.
            Assert.Superset(options.Concat(arguments).ToHashSet(), explainedWords.ToHashSet());
        });

    /// <summary>
    /// In the "--data" row another option follows where the value belongs, and in the "-o" row
    /// nothing follows. Both must count as a missing value.
    /// </summary>
    [Theory]
    [InlineData("Unknown command 'contnet'. Did you mean 'content'?", "contnet")]
    [InlineData("Unknown command 'shto'. Did you mean 'shot'?", "help", "shto")]
    [InlineData("Unknown command 'xyz'. \"./dev help\" lists all commands.", "xyz")]
    [InlineData("Missing argument: VIEW", "shot", "--scale", "2")]
    [InlineData("Missing value after --data", "play", "-", "--data", "--log")]
    [InlineData("Missing value after -o", "shot", "ShopPopup", "-o")]
    public void AMistakeInTheCommandLineIsNamedInTheFirstLine(string expectedMessage, string command, params string[] arguments)
    {
        var (output, exitCode) = RunCommand(command, arguments);
        Assert.Equal(UsageErrorExitCode, exitCode);
        Assert.Equal(expectedMessage, output.Split('\n')[0].TrimEnd());
    }

    /// <summary>
    /// The value is present but unusable, so the exit code is 1, while a missing value gives 2.
    /// </summary>
    [Fact]
    public void TheErrorMessageNamesTheOptionWhoseValueIsNotANumber()
    {
        var (output, exitCode) = RunCommand("simulate", "--tasks", "two");
        Assert.Equal(ErrorExitCode, exitCode);
        Assert.Equal("--tasks needs a number, not 'two'", output.Trim());
    }

    private const int SuccessExitCode = 0,
        ErrorExitCode = 1,
        UsageErrorExitCode = 2;

    /// <summary>
    /// The console writers belong to the whole process, so they are put back even when the command
    /// throws. Otherwise later output would end up in this call's StringWriter.
    /// </summary>
    private static (string Output, int ExitCode) RunCommand(string name, params string[] arguments)
    {
        var (standardOutput, standardError, output) = (Console.Out, Console.Error, new StringWriter());
        Console.SetOut(output);
        Console.SetError(output);
        try
        {
            var exitCode = DevCommandLine.Run([name, .. arguments]);
            return ($"{output}", exitCode);
        }
        finally
        {
            Console.SetOut(standardOutput);
            Console.SetError(standardError);
        }
    }
}
