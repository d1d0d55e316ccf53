using System.Globalization;
using System.Reflection;

namespace RibbonRoom;

/// <summary>Makes a public property or method of <see cref="DebugOptions"/> an option of the debug panel.</summary>
/// <param name="group">The heading that it stands under.</param>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Method)]
public sealed class OptionAttribute(string group) : Attribute
{
    public string Group => group;

    /// <summary>Its place in the group. Options of the same place stand as they are written, values before buttons.</summary>
    public int Sort { get; init; }

    /// <summary>With <see cref="Max"/>, the range of a number; none if both are 0.</summary>
    public int Min { get; init; }
    public int Max { get; init; }
}

public enum OptionKind
{
    Number,
    Fraction,
    Switch,
    Text,
    List,
    Reading,
    Action,
}

/// <summary>A line of the debug panel: a value that can be read and perhaps set, or a button.</summary>
public sealed class DebugOption
{
    private readonly object? _holder;
    private readonly PropertyInfo? _value;
    private readonly Action? _press;

    /// <summary>A button that comes and goes while the game runs.</summary>
    public DebugOption(string name, OptionAttribute mark, Action press) => (Name, Mark, _press) = (name, mark, press);

    private DebugOption(object holder, PropertyInfo value, OptionAttribute mark) =>
        (Name, Mark, _holder, _value) = (value.Name, mark, holder, value);

    public string Name { get; }
    public OptionAttribute Mark { get; }

    public OptionKind Kind =>
        _value is null ? OptionKind.Action
        : _value.SetMethod is not { IsPublic: true } ? OptionKind.Reading
        : _value.PropertyType == typeof(int) ? OptionKind.Number
        : _value.PropertyType == typeof(float) ? OptionKind.Fraction
        : _value.PropertyType == typeof(bool) ? OptionKind.Switch
        : _value.PropertyType.IsEnum ? OptionKind.List
        : OptionKind.Text;

    /// <summary>As it is now.</summary>
    public string Value => Convert.ToString(_value?.GetValue(_holder), CultureInfo.InvariantCulture) ?? "";

    /// <summary>What a list offers.</summary>
    public IReadOnlyList<string> Choices => Kind == OptionKind.List ? Enum.GetNames(_value!.PropertyType) : [];

    /// <summary>All that an object marks, in the order of the panel.</summary>
    public static IEnumerable<DebugOption> Of(object holder)
    {
        var type = holder.GetType();
        var values =
            from property in type.GetProperties()
            let mark = property.GetCustomAttribute<OptionAttribute>()
            where mark is not null
            orderby property.MetadataToken
            select new DebugOption(holder, property, mark);
        var buttons =
            from method in type.GetMethods()
            let mark = method.GetCustomAttribute<OptionAttribute>()
            where mark is not null
            orderby method.MetadataToken
            select new DebugOption(method.Name, mark, method.CreateDelegate<Action>(holder));
        return Sorted(values.Concat(buttons));
    }

    public static IEnumerable<DebugOption> Sorted(IEnumerable<DebugOption> options) =>
        options.OrderBy(option => option.Mark.Group, StringComparer.Ordinal).ThenBy(option => option.Mark.Sort);

    /// <summary>A number beyond its range becomes the nearest within it.</summary>
    /// <exception cref="CheatRefusedException">The text is no such value.</exception>
    public void Set(string text)
    {
        if (Kind is OptionKind.Reading or OptionKind.Action)
            throw new CheatRefusedException($"{Name} cannot be set");
        var value = Cheat.Read(_value!.PropertyType, text, Name);
        if (value is int number && Mark.Max > Mark.Min)
            value = Math.Clamp(number, Mark.Min, Mark.Max);
        _value.SetValue(_holder, value, BindingFlags.DoNotWrapExceptions, null, null, null);
    }

    /// <exception cref="CheatRefusedException">The game's state doesn't allow it.</exception>
    public void Press()
    {
        if (_press is null)
            throw new CheatRefusedException($"{Name} is a value, not a button");
        _press();
    }

    public override string ToString() =>
        Kind switch
        {
            OptionKind.Action => Name,
            OptionKind.Number when Mark.Max > Mark.Min => $"{Name} = {Value}  ({Mark.Min} to {Mark.Max})",
            OptionKind.Reading => $"{Name}: {Value}",
            _ => $"{Name} = {Value}  ({Kind.ToString().ToLowerInvariant()})",
        };
}
