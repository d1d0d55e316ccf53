using System.Globalization;
using System.Reflection;

namespace RibbonRoom;

/// <summary>Makes a public property or method of <see cref="DebugOptions"/> an option of the debug panel.</summary>
/// <param name="group">The heading above the option.</param>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Method)]
public sealed class OptionAttribute(string group) : Attribute
{
    public string Group => group;

    /// <summary>The position in the group. Options with the same number keep the order of the code, with values before buttons.</summary>
    public int SortOrder { get; init; }

    /// <summary>The lowest number that testers can enter. If this and <see cref="Max"/> are both 0, every number is allowed.</summary>
    public int Min { get; init; }
    public int Max { get; init; }
}

public enum DebugOptionKind
{
    Number,
    Fraction,
    Switch,
    Text,
    List,
    Reading,
    Action,
}

/// <summary>An option of the debug panel: a value or a button.</summary>
public sealed class DebugOption
{
    private readonly object? _propertyOwner;
    private readonly PropertyInfo? _property;
    private readonly Action? _onPressed;

    /// <summary>Creates a button that other code can add to the panel while the game is running.</summary>
    public DebugOption(string name, OptionAttribute attribute, Action press)
    {
        Name = name;
        Attribute = attribute;
        _onPressed = press;
    }

    private DebugOption(object owner, PropertyInfo property, OptionAttribute attribute)
    {
        Name = property.Name;
        Attribute = attribute;
        _propertyOwner = owner;
        _property = property;
    }

    public string Name { get; }
    public OptionAttribute Attribute { get; }

    public DebugOptionKind Kind =>
        _property is null ? DebugOptionKind.Action
        : _property.SetMethod is not { IsPublic: true } ? DebugOptionKind.Reading
        : _property.PropertyType == typeof(int) ? DebugOptionKind.Number
        : _property.PropertyType == typeof(float) ? DebugOptionKind.Fraction
        : _property.PropertyType == typeof(bool) ? DebugOptionKind.Switch
        : _property.PropertyType.IsEnum ? DebugOptionKind.List
        : DebugOptionKind.Text;

    public string Value => Convert.ToString(_property?.GetValue(_propertyOwner), CultureInfo.InvariantCulture) ?? "";

    /// <summary>The values that testers can choose from.</summary>
    public IReadOnlyList<string> Choices => Kind == DebugOptionKind.List ? Enum.GetNames(_property!.PropertyType) : [];

    /// <summary>Returns all options of an object in the order of the panel.</summary>
    public static IEnumerable<DebugOption> FindOptions(object owner)
    {
        var type = owner.GetType();
        var values =
            from property in type.GetProperties()
            let attribute = property.GetCustomAttribute<OptionAttribute>()
            where attribute is not null
            orderby property.MetadataToken
            select new DebugOption(owner, property, attribute);
        var buttons =
            from method in type.GetMethods()
            let attribute = method.GetCustomAttribute<OptionAttribute>()
            where attribute is not null
            orderby method.MetadataToken
            select new DebugOption(method.Name, attribute, method.CreateDelegate<Action>(owner));
        return SortOptions(values.Concat(buttons));
    }

    public static IEnumerable<DebugOption> SortOptions(IEnumerable<DebugOption> options) =>
        options.OrderBy(option => option.Attribute.Group, StringComparer.Ordinal).ThenBy(option => option.Attribute.SortOrder);

    /// <summary>Sets the value that a tester has entered, or the nearest allowed number.</summary>
    /// <exception cref="CheatRefusedException">The text is not a valid value.</exception>
    public void SetValue(string valueText)
    {
        if (Kind is DebugOptionKind.Reading or DebugOptionKind.Action)
            throw new CheatRefusedException($"{Name} cannot be set");
        var value = Cheat.ParseParameterValue(_property!.PropertyType, valueText, Name);
        if (value is int number && Attribute.Max > Attribute.Min)
            value = Math.Clamp(number, Attribute.Min, Attribute.Max);
        _property.SetValue(_propertyOwner, value, BindingFlags.DoNotWrapExceptions, null, null, null);
    }

    /// <exception cref="CheatRefusedException">The cheat is not possible now.</exception>
    public void Press()
    {
        if (_onPressed is null)
            throw new CheatRefusedException($"{Name} is a value, not a button");
        _onPressed();
    }

    public override string ToString() =>
        Kind switch
        {
            DebugOptionKind.Action => Name,
            DebugOptionKind.Number when Attribute.Max > Attribute.Min => $"{Name} = {Value}  ({Attribute.Min} to {Attribute.Max})",
            DebugOptionKind.Reading => $"{Name}: {Value}",
            _ => $"{Name} = {Value}  ({Kind.ToString().ToLowerInvariant()})",
        };
}
