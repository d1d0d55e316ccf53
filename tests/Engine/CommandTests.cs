/*
 * Calls the command line tool inside the test process and checks what it prints and the exit code
 * it returns. Run passes the words to Commands.Run while both console streams lead into one
 * writer, then hands back the text together with the code. The tests expect 0 for help, 2 for a
 * command line that is mistyped or incomplete, and 1 when a well-formed line names something that
 * does not exist or a value that is no number. The console belongs to the whole process, so Run
 * has to put the previous streams back after each call.
 */
using System.Text.RegularExpressions;

namespace Tests.EngineTests;

public sealed class CommandTests
{
    [Fact]
    public void ACommandThatIsAskedForHelpDoesNotRun() => Assert.All(Commands.GetMethodsWithAttribute<CommandAttribute>(), command =>
        {
            // The command gets no other argument, so the option has to win over the complaint
            // about missing ones.
            var (usage, exit) = Run(command.Mark.Name, "--help");
            Assert.Equal((0, $"{command.Mark}"), (exit, usage.Trim()));
        });

    [Fact]
    public void AWrongOptionIsNamedAndNothingRuns()
    {
        var (told, exit) = Run("shot", "ShopPopup", "--scale", "2", "--langauge", "de");
        Assert.Equal(2, exit);
        // The valid options stand before the wrong one, and the first line of the answer has to
        // name the wrong one.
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

    [Fact]
    public void HelpExplainsEveryOption() => Assert.All(Commands.GetMethodsWithAttribute<CommandAttribute>(), command =>
        {
            var lines = Run("help", command.Mark.Name).Told.Split('\n');
            // Finds each option that directly follows an opening bracket in the usage line.
            // "[--scale 2]" yields "--scale", because the lookbehind leaves out the bracket.
            var options = Regex.Matches(lines[0], @"(?<=\[)-[\w-]+").Select(option => option.Value);
            var explained = lines.Skip(2).Select(line => line.Trim().Split(' ')[0]);
            // The first set must be contained in the second, so the help may explain more words
            // than the usage line has. Dots at the end are cut off, so "FILE..." is looked up as
            // "FILE".
            Assert.Superset(
                options.Concat(command.Mark.RequiredWords.Select(word => word.TrimEnd('.'))).ToHashSet(),
                explained.ToHashSet()
            );
        });

    /// <summary>
    /// The answer comes first because the words have to be the last parameter. An option such as
    /// "--log" does not count as the value of the option before it.
    /// </summary>
    [Theory]
    [InlineData("Unknown command 'contnet'. Did you mean 'content'?", "contnet")]
    [InlineData("Unknown command 'shto'. Did you mean 'shot'?", "help", "shto")]
    [InlineData("Unknown command 'xyz'. \"./dev help\" lists all commands.", "xyz")]
    [InlineData("Missing argument: VIEW", "shot", "--scale", "2")]
    [InlineData("Missing value after --data", "play", "-", "--data", "--log")]
    [InlineData("Missing value after -o", "shot", "ShopPopup", "-o")]
    public void AMistypedCommandLineIsAnsweredWithItsMistake(string answer, string command, params string[] words)
    {
        var (told, exit) = Run(command, words);
        Assert.Equal((2, answer), (exit, told.Split('\n')[0].TrimEnd()));
    }

    [Fact]
    public void AnOptionThatIsNoNumberIsNamed()
    {
        var (told, exit) = Run("simulate", "--tasks", "two");
        Assert.Equal((1, "--tasks needs a number, not 'two'"), (exit, told.Trim()));
    }

    private static (string Told, int Exit) Run(string name, params string[] words)
    {
        // Errors and normal output share one writer, so a test sees them in the order in which
        // they were written but cannot tell them apart.
        var (output, errors, told) = (Console.Out, Console.Error, new StringWriter());
        Console.SetOut(told);
        Console.SetError(told);
        try
        {
            var exit = Commands.Run([name, .. words]);
            return ($"{told}", exit);
        }
        finally
        {
            // Runs even if the command throws. Otherwise, later output of the process would still
            // go into this writer.
            Console.SetOut(output);
            Console.SetError(errors);
        }
    }
}
