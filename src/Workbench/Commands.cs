using System.Reflection;

namespace Workbench;

/// <summary>Marks a static <c>int Run(Arguments)</c> as a command of <c>./dev</c>; the usage begins with its name.</summary>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class CommandAttribute(string usage, string purpose) : Attribute
{
    public string Name => usage.Split(' ')[0];

    /// <summary>How many words must follow the name, before any option.</summary>
    public int Words => usage.Split(' ').Skip(1).TakeWhile(word => !word.StartsWith('[')).Count();

    /// <summary>The usage names every option, unless the command passes them on.</summary>
    public bool Takes(string option) => usage.Contains("[OPTION ...]") || usage.Split(' ', '[', ']').Contains(option);

    public override string ToString() => $"./dev {usage}\n    {purpose}";
}

internal static class Commands
{
    public const string Help = "--help";

    public static IEnumerable<string> Usages => Marked<CommandAttribute>().Select(command => command.Mark.ToString()).Order();

    public static Func<Arguments, int>? Find(string name)
    {
        var (method, mark) = Marked<CommandAttribute>().FirstOrDefault(command => command.Mark.Name == name);
        if (method is null)
            return null;
        return arguments =>
        {
            if (arguments.Has(Help))
            {
                Console.WriteLine(mark);
                return 0;
            }
            if (arguments.Options.FirstOrDefault(word => Arguments.IsOption(word) && !mark.Takes(word)) is { } unknown)
                return Refuse($"{name} has no option {unknown}", mark);
            if (arguments.Plain.Length < mark.Words)
                return Refuse("A word is missing", mark);
            try
            {
                return method.CreateDelegate<Func<Arguments, int>>()(arguments);
            }
            catch (Exception fault) when (fault is PlayException or ViewException or FileNotFoundException or DirectoryNotFoundException)
            {
                // It says what is wrong with a file, a name or the play. A trace would only hide that.
                Console.Error.WriteLine(fault.Message);
                return 1;
            }
        };
    }

    /// <summary>The workbench's static methods that carry an attribute.</summary>
    public static IEnumerable<(MethodInfo Method, T Mark)> Marked<T>()
        where T : Attribute =>
        from type in typeof(Commands).Assembly.GetTypes()
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
        from mark in method.GetCustomAttributes<T>()
        select (method, mark);

    private static int Refuse(string fault, CommandAttribute command)
    {
        Console.Error.WriteLine($"{fault}\n{command}");
        return 2;
    }
}

/// <summary>A command line: plain words first, then options.</summary>
internal sealed class Arguments(string[] words)
{
    public string[] Plain => [.. words.TakeWhile(word => !IsOption(word))];

    /// <summary>All after the plain words, for whoever passes them on.</summary>
    public string[] Options => words[Plain.Length..];

    /// <summary>"-" alone is the input, and "-1" a number.</summary>
    public static bool IsOption(string word) => word is ['-', not (>= '0' and <= '9'), ..];

    public bool Has(string option) => words.Contains(option);

    public string? Text(string option) => words.SkipWhile(word => word != option).Skip(1).FirstOrDefault();

    public float Number(string option, float otherwise) => Text(option) is { } text ? float.Parse(text) : otherwise;
}
