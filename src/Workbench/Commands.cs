using System.Reflection;

namespace Workbench;

/// <summary>
/// Makes a static method <c>int Run(CommandArguments)</c> a command of <c>./dev</c>. The usage text starts with the command's name.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class CommandAttribute(string usage, string purpose) : Attribute
{
    public string Name => usage.Split(' ')[0];

    /// <summary>The number of words that must follow the name, before any option.</summary>
    public int RequiredWordCount => usage.Split(' ').Skip(1).TakeWhile(word => !word.StartsWith('[')).Count();

    /// <summary>True if the usage text names the option, or if the command passes all options on.</summary>
    public bool AcceptsOption(string option) => usage.Contains("[OPTION ...]") || usage.Split(' ', '[', ']').Contains(option);

    public override string ToString() => $"./dev {usage}\n    {purpose}";
}

internal static class Commands
{
    public const string HelpOption = "--help";

    public static IEnumerable<string> UsageTexts =>
        GetMethodsWithAttribute<CommandAttribute>().Select(command => command.Mark.ToString()).Order();

    public static Func<CommandArguments, int>? FindCommand(string name)
    {
        var (method, command) = GetMethodsWithAttribute<CommandAttribute>().FirstOrDefault(command => command.Mark.Name == name);
        return method == null ? null : arguments => Run(method, command, arguments);
    }

    private static int Run(MethodInfo method, CommandAttribute command, CommandArguments arguments)
    {
        if (arguments.HasOption(HelpOption))
        {
            Console.WriteLine(command);
            return 0;
        }
        var unknownOption = arguments.Options.FirstOrDefault(word => CommandArguments.IsOption(word) && !command.AcceptsOption(word));
        if (unknownOption != null)
            return ReportUsageError($"{command.Name} has no option {unknownOption}", command);
        if (arguments.PositionalWords.Length < command.RequiredWordCount)
            return ReportUsageError("A word is missing", command);
        try
        {
            return method.CreateDelegate<Func<CommandArguments, int>>()(arguments);
        }
        catch (Exception fault) when (fault is PlayException or ViewException or FileNotFoundException or DirectoryNotFoundException)
        {
            // These messages name the file or the wrong command, so a stack trace would only distract.
            Console.Error.WriteLine(fault.Message);
            return 1;
        }
    }

    /// <summary>Returns all static methods of the workbench with this attribute.</summary>
    public static IEnumerable<(MethodInfo Method, T Mark)> GetMethodsWithAttribute<T>()
        where T : Attribute =>
        from type in typeof(Commands).Assembly.GetTypes()
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
        from mark in method.GetCustomAttributes<T>()
        select (method, mark);

    private static int ReportUsageError(string error, CommandAttribute command)
    {
        Console.Error.WriteLine($"{error}\n{command}");
        return 2;
    }
}

/// <summary>The arguments of a command: plain words, followed by options.</summary>
internal sealed class CommandArguments(string[] words)
{
    public string[] PositionalWords => [.. words.TakeWhile(word => !IsOption(word))];

    /// <summary>Everything after the plain words, for commands that pass their options on.</summary>
    public string[] Options => words[PositionalWords.Length..];

    /// <summary>"-" alone stands for the standard input, and "-1" is a number.</summary>
    public static bool IsOption(string word) => word is ['-', not (>= '0' and <= '9'), ..];

    public bool HasOption(string option) => words.Contains(option);

    public string? GetText(string option) => words.SkipWhile(word => word != option).Skip(1).FirstOrDefault();

    public float GetNumber(string option, float defaultValue) => GetText(option) is { } text ? float.Parse(text) : defaultValue;
}
