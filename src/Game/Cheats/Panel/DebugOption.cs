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
    public int SortOrder { get; init; }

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
    private readonly object? _owner;
    private readonly PropertyInfo? _property;
    private readonly Action? _onPressed;

    /// <summary>A button that comes and goes while the game runs.</summary>
    public DebugOption(string name, OptionAttribute mark, Action press)
    {
        Name = name;
        Attribute = mark;
        _onPressed = press;
    }

    private DebugOption(object owner, PropertyInfo property, OptionAttribute mark)
    {
        Name = property.Name;
        Attribute = mark;
        _owner = owner;
        _property = property;
    }

    public string Name { get; }
    public OptionAttribute Attribute { get; }

    public OptionKind Kind =>
        _property is null ? OptionKind.Action
        : _property.SetMethod is not { IsPublic: true } ? OptionKind.Reading
        : _property.PropertyType == typeof(int) ? OptionKind.Number
        : _property.PropertyType == typeof(float) ? OptionKind.Fraction
        : _property.PropertyType == typeof(bool) ? OptionKind.Switch
        : _property.PropertyType.IsEnum ? OptionKind.List
        : OptionKind.Text;

    /// <summary>As it is now.</summary>
    public string Value => Convert.ToString(_property?.GetValue(_owner), CultureInfo.InvariantCulture) ?? "";

    /// <summary>What a list offers.</summary>
    public IReadOnlyList<string> Choices => Kind == OptionKind.List ? Enum.GetNames(_property!.PropertyType) : [];

    /// <summary>All that an object marks, in the order of the panel.</summary>
    public static IEnumerable<DebugOption> FindOptions(object owner)
    {
        var type = owner.GetType();
        var values =
            from property in type.GetProperties()
            let mark = property.GetCustomAttribute<OptionAttribute>()
            where mark is not null
            orderby property.MetadataToken
            select new DebugOption(owner, property, mark);
        var buttons =
            from method in type.GetMethods()
            let mark = method.GetCustomAttribute<OptionAttribute>()
            where mark is not null
            orderby method.MetadataToken
            select new DebugOption(method.Name, mark, method.CreateDelegate<Action>(owner));
        return SortOptions(values.Concat(buttons));
    }

    public static IEnumerable<DebugOption> SortOptions(IEnumerable<DebugOption> options) =>
        options.OrderBy(option => option.Attribute.Group, StringComparer.Ordinal).ThenBy(option => option.Attribute.SortOrder);

    /// <summary>A number beyond its range becomes the nearest within it.</summary>
    /// <exception cref="CheatRefusedException">The text is no such value.</exception>
    public void SetValue(string text)
    {
        if (Kind is OptionKind.Reading or OptionKind.Action)
            throw new CheatRefusedException($"{Name} cannot be set");
        var value = Cheat.ParseInput(_property!.PropertyType, text, Name);
        if (value is int number && Attribute.Max > Attribute.Min)
            value = Math.Clamp(number, Attribute.Min, Attribute.Max);
        _property.SetValue(_owner, value, BindingFlags.DoNotWrapExceptions, null, null, null);
    }

    /// <exception cref="CheatRefusedException">The game's state doesn't allow it.</exception>
    public void Press()
    {
        if (_onPressed is null)
            throw new CheatRefusedException($"{Name} is a value, not a button");
        _onPressed();
    }

    public override string ToString() =>
        Kind switch
        {
            OptionKind.Action => Name,
            OptionKind.Number when Attribute.Max > Attribute.Min => $"{Name} = {Value}  ({Attribute.Min} to {Attribute.Max})",
            OptionKind.Reading => $"{Name}: {Value}",
            _ => $"{Name} = {Value}  ({Kind.ToString().ToLowerInvariant()})",
        };
}
