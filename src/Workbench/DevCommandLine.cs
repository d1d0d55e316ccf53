/*
 * Turns the words after ./dev into a call of a static method that carries CommandAttribute, and
 * the result into an exit code. The public Run handles the general help and looks the command up
 * by reflection; the private Run then prints the command's help or checks its usage before calling
 * it. The usage text does double duty: it is shown to the user, and it is also parsed to learn
 * which arguments and options are valid. Exit code 0 comes from help, 1 from an expected failure,
 * 2 from wrong usage, and otherwise the command's own result is returned.
 */
using System.Reflection;

namespace Workbench;

/// <summary>
/// Makes a static method <c>int Run(CommandArguments)</c> a command of <c>./dev</c>. The usage text starts with the command's name.
/// </summary>
/// <param name="explanations">Arguments and options, each followed by two spaces and its description.</param>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class CommandAttribute(string usage, string purpose, params string[] explanations) : Attribute
{
    public string Name => usage.Split(' ')[0];

    /// <summary>The words that must follow the command's name, before any option.</summary>
    public IEnumerable<string> RequiredArguments => usage.Split(' ').Skip(1).TakeWhile(word => !word.StartsWith('['));

    public string Summary => $"./dev {usage}\n    {purpose}";

    /// <summary>
    /// Splitting at brackets isolates the option names: "[--from DATE]" yields "--from" and "DATE",
    /// so a shortened "--fro" is refused.
    /// </summary>
    public bool AcceptsOption(string option) => usage.Contains("[OPTION ...]") || usage.Split(' ', '[', ']').Contains(option);

    /// <summary>
    /// The space after the name tells the two forms apart: "[--from DATE]" needs a value,
    /// "[--missed]" does not.
    /// </summary>
    public bool DoesOptionNeedValue(string option) => usage.Contains($"[{option} ");

    public override string ToString()
    {
        // Only the first double space separates the columns, so descriptions may contain more of
        // them. An explanation without any would have no row[1] and make this method throw.
        var rows = Array.ConvertAll(explanations, line => line.Split("  ", 2));
        // DefaultIfEmpty supplies 0 for commands without explanations, because Max throws on an
        // empty sequence of numbers.
        var width = rows.Select(row => row[0].Length).DefaultIfEmpty().Max();
        return string.Join('\n', rows.Select(row => $"    {row[0].PadRight(width)}  {row[1]}").Prepend(Summary));
    }
}

internal static class DevCommandLine
{
    private const string HelpOption = "--help",
        HelpCommand = "help";

    /// <summary>Runs the command line of <c>./dev</c>, and returns its exit code.</summary>
    public static int Run(string[] words)
    {
        // Rewrites "help weeks" to "weeks --help", so that one code path prints a command's help.
        // This must come before the next test, which would answer any line starting with "help"
        // with the command list.
        if (words is [HelpCommand, var topic, ..])
            words = [topic, HelpOption];
        if (words is [] or [HelpCommand or HelpOption or "-h", ..])
        {
            PrintCommandList();
            return 0;
        }
        if (FindCommand(words[0]) is { } command)
            return command(new CommandArguments(words[1..]));
        ReportUnknownCommand(words[0]);
        return 2;
    }

    private static void PrintCommandList()
    {
        var summaries = GetMethodsWithAttribute<CommandAttribute>().Select(command => command.Mark.Summary);
        Console.WriteLine(string.Join('\n', summaries.Order()));
        Console.WriteLine("\n\"./dev help COMMAND\" explains the options of a command.");
    }

    private static void ReportUnknownCommand(string name)
    {
        var commandNames = GetMethodsWithAttribute<CommandAttribute>().Select(command => command.Mark.Name);
        var similarName = KnownContentNames.FindSimilarName(name, commandNames);
        var hint = similarName == null ? "\"./dev help\" lists all commands." : $"Did you mean '{similarName}'?";
        Console.Error.WriteLine($"Unknown command '{name}'. {hint}");
    }

    private static Func<CommandArguments, int>? FindCommand(string name)
    {
        // If nothing matches, FirstOrDefault returns a tuple of two nulls, so testing the method
        // is enough.
        var (method, command) = GetMethodsWithAttribute<CommandAttribute>().FirstOrDefault(command => command.Mark.Name == name);
        return method == null ? null : arguments => Run(method, command, arguments);
    }

    private static int Run(MethodInfo method, CommandAttribute command, CommandArguments arguments)
    {
        // Comes before the usage check, so that help also works when required arguments are
        // missing.
        if (arguments.HasOption(HelpOption) || arguments.HasOption("-h"))
        {
            Console.WriteLine(command);
            return 0;
        }
        var usageError = FindUsageError(command, arguments);
        if (usageError != null)
            return ReportUsageError(usageError, command);
        try
        {
            // Throws if the marked method does not take CommandArguments and return int. The
            // filter below does not catch that exception, so it surfaces with its stack trace.
            return method.CreateDelegate<Func<CommandArguments, int>>()(arguments);
        }
        catch (Exception fault)
            when (fault is HeadlessGameException or ViewException or FileNotFoundException or DirectoryNotFoundException)
        {
            // A stack trace would only distract from the message.
            Console.Error.WriteLine(fault.Message);
            return 1;
        }
    }

    private static string? FindUsageError(CommandAttribute command, CommandArguments arguments)
    {
        var unknownOption = arguments.OptionsAndValues.FirstOrDefault(word =>
            CommandArguments.IsOption(word) && !command.AcceptsOption(word)
        );
        if (unknownOption != null)
            return $"Unknown option: {unknownOption}";
        // Skips as many required names as there are plain words. With the usage "copy FROM TO" and
        // one word given, the first name left is TO.
        var missingArgument = command.RequiredArguments.Skip(arguments.PositionalArguments.Length).FirstOrDefault();
        if (missingArgument != null)
            return $"Missing argument: {missingArgument}";
        // The values are tested along with the options, but DoesOptionNeedValue is false for a
        // word that the usage text does not show as an option with a value.
        var optionWithoutValue = arguments.OptionsAndValues.FirstOrDefault(word =>
            command.DoesOptionNeedValue(word) && !arguments.HasOptionValue(word)
        );
        return optionWithoutValue == null ? null : $"Missing value after {optionWithoutValue}";
    }

    /// <summary>Returns all static methods of the workbench with this attribute.</summary>
    public static IEnumerable<(MethodInfo Method, T Mark)> GetMethodsWithAttribute<T>()
        where T : Attribute =>
        from type in typeof(DevCommandLine).Assembly.GetTypes()
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
        from mark in method.GetCustomAttributes<T>()
        select (method, mark);

    private static int ReportUsageError(string error, CommandAttribute command)
    {
        Console.Error.WriteLine($"{error}\n\n{command}");
        return 2;
    }
}

/// <summary>The arguments of a command: plain words, followed by options.</summary>
internal sealed class CommandArguments(string[] words)
{
    /// <summary>
    /// Ends at the first option: "live --weeks 2" gives only "live", and leaves "--weeks" and "2"
    /// to OptionsAndValues.
    /// </summary>
    public string[] PositionalArguments => [.. words.TakeWhile(word => !IsOption(word))];

    /// <summary>The options and their values, which follow the plain words.</summary>
    public string[] OptionsAndValues => words[PositionalArguments.Length..];

    /// <summary>"-" alone stands for the standard input, and "-1" is a number.</summary>
    public static bool IsOption(string word) => word is ['-', not (>= '0' and <= '9'), ..];

    public bool HasOption(string option) => words.Contains(option);

    /// <summary>
    /// Takes the word after the first occurrence of the option, whatever it is. The result is null
    /// if the option is absent or the last word.
    /// </summary>
    public string? FindOptionValue(string option) => words.SkipWhile(word => word != option).Skip(1).FirstOrDefault();

    /// <summary>
    /// Another option does not count as a value, so "--from --missed" lacks one, while "-1" is
    /// accepted.
    /// </summary>
    public bool HasOptionValue(string option) => FindOptionValue(option) is { } text && !IsOption(text);

    public float GetOptionNumber(string option, float defaultValue)
    {
        if (FindOptionValue(option) is not { } text)
            return defaultValue;
        // Run catches this exception, so the user sees just the message and gets exit code 1.
        return float.TryParse(text, out var number) ? number : throw new HeadlessGameException($"{option} needs a number, not '{text}'");
    }
}
