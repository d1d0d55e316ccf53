using System.ComponentModel;
using System.Reflection;

namespace RibbonRoom;

/// <summary>
/// Marks a static method as a cheat, which brings the game into a certain state for developers and testers. Scripts, tests and the game
/// call it by its name.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class CheatAttribute(string purpose) : Attribute
{
    public string Description => purpose;

    /// <summary>True if the cheat changes the save data directly, so that the game must restart.</summary>
    public bool NeedsRestart { get; init; }
}

public sealed record Cheat(string Name, CheatAttribute Attribute, MethodInfo Method)
{
    private static readonly Lazy<Dictionary<string, Cheat>> CheatsByName = new(() =>
        FindCheats().ToDictionary(cheat => cheat.Name, StringComparer.OrdinalIgnoreCase)
    );

    /// <summary>All cheats in alphabetical order.</summary>
    public static IEnumerable<Cheat> AllCheats => CheatsByName.Value.Values.OrderBy(cheat => cheat.Name, StringComparer.Ordinal);

    public static Cheat? FindByName(string name) => CheatsByName.Value.GetValueOrDefault(name);

    /// <param name="inputs">
    /// The values for the cheat's parameters, by parameter name. Parameters without a value keep their default.
    /// </param>
    /// <exception cref="CheatRefusedException">An input is invalid, or the cheat is not possible now. Nothing has changed.</exception>
    public void RunWithArguments(IReadOnlyDictionary<string, string> inputs)
    {
        var parameters = Method.GetParameters();
        var unknown = inputs.Keys.Where(key => !parameters.Any(parameter => MatchesParameterName(parameter, key))).ToList();
        if (unknown.Count > 0)
            throw new CheatRefusedException($"{this} takes no {string.Join(", ", unknown)}");
        var values = Array.ConvertAll(parameters, parameter => ParseParameterValue(parameter, inputs));
        Method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, values, null);
    }

    public override string ToString() => string.Join(' ', Method.GetParameters().Select(DescribeParameter).Prepend(Name));

    private static IEnumerable<Cheat> FindCheats() =>
        from type in typeof(Cheat).Assembly.GetTypes()
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
        let mark = method.GetCustomAttribute<CheatAttribute>()
        where mark is not null
        select new Cheat(method.Name, mark, method);

    private static bool MatchesParameterName(ParameterInfo parameter, string key) =>
        parameter.Name!.Equals(key, StringComparison.OrdinalIgnoreCase);

    private static string GetCapitalizedParameterName(ParameterInfo parameter) =>
        char.ToUpperInvariant(parameter.Name![0]) + parameter.Name[1..];

    private static string DescribeParameter(ParameterInfo parameter) =>
        parameter.HasDefaultValue
            ? $"[{GetCapitalizedParameterName(parameter)}={parameter.DefaultValue}]"
            : $"{GetCapitalizedParameterName(parameter)}=";

    private object? ParseParameterValue(ParameterInfo parameter, IReadOnlyDictionary<string, string> inputs)
    {
        var key = inputs.Keys.FirstOrDefault(key => MatchesParameterName(parameter, key));
        if (key != null)
            return ParseParameterValue(parameter.ParameterType, inputs[key], $"{GetCapitalizedParameterName(parameter)} of {Name}");
        if (!parameter.HasDefaultValue)
            throw new CheatRefusedException($"{this} lacks {GetCapitalizedParameterName(parameter)}");
        return parameter.DefaultValue;
    }

    internal static object? ParseParameterValue(Type type, string text, string valueName)
    {
        try
        {
            return TypeDescriptor.GetConverter(type).ConvertFromInvariantString(text);
        }
        catch (Exception failure) when (failure is ArgumentException or FormatException or NotSupportedException)
        {
            throw new CheatRefusedException($"{valueName} cannot be '{text}'");
        }
    }
}

/// <summary>Thrown by a cheat that is not possible now and has changed nothing. Testers see the message.</summary>
public sealed class CheatRefusedException(string reason) : Exception(reason);
