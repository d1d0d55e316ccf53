using System.Reflection;

namespace RibbonRoom;

/// <summary>A part of the screen that decides for itself whether it wears an event's dress. Everything else does on that event's board.</summary>
public interface IEventThemed
{
    bool UsesEventTheme { get; }
}

/// <summary>
/// Gives the picture or label of a view what an event has in its place. What the event leaves out keeps its usual look;
/// a picture without a usual look is there for events alone.
/// </summary>
public sealed class EventThemeApplier : Component
{
    private static readonly Dictionary<string, FieldInfo> ThemeFieldsByName = new[]
    {
        typeof(EventData),
        typeof(BoardConfigurableUIData),
        typeof(BoardCellData),
    }
        .SelectMany(type => type.GetFields())
        .ToDictionary(field => field.Name);

    /// <summary>
    /// The members of <see cref="EventData"/>, <see cref="BoardConfigurableUIData"/> or <see cref="BoardCellData"/> that dress it:
    /// a picture, a colour, or a style of letters.
    /// </summary>
    public List<string> Skin
    {
        get;
        set
        {
            if (!value.TrueForAll(ThemeFieldsByName.ContainsKey))
                throw new FormatException($"no event has a '{string.Join(' ', value)}'");
            field = value;
        }
    } = [];

    private (Sprite? Sprite, Color Color, Color Outline) _defaultAppearance;

    private static MasterController? Master => MasterController.Instance;

    protected override void OnCreate()
    {
        _defaultAppearance = (
            Node.GetComponent<Picture>()?.Sprite,
            Node.GetComponent<Visual>()?.Color ?? Color.White,
            Node.GetComponent<Label>()?.Outline ?? Color.Transparent
        );
        var themedParent = Node.GetComponentInParents<IEventThemed>();
        var usesEventTheme = themedParent != null ? themedParent.UsesEventTheme : Master?.IsEventScene() == true;
        if (usesEventTheme)
            ApplyTheme(Master?.MasterFeatureHandler?.BoardWeekHandler?.GetShownEventData());
    }

    /// <summary>For all of what outlives a visit to the event; none brings back the usual look.</summary>
    public static void ApplyThemeToTree(Node root, EventData? eventData) =>
        root.GetComponentsInChildren<EventThemeApplier>().ForEach(part => part.ApplyTheme(eventData));

    private void ApplyTheme(EventData? eventData)
    {
        Node.GetComponent<Picture>()?.Sprite = _defaultAppearance.Sprite;
        Node.GetComponent<Visual>()?.Color = _defaultAppearance.Color;
        Node.GetComponent<Label>()?.Outline = _defaultAppearance.Outline;
        foreach (var member in Skin)
            ApplyThemeValue(GetThemeValue(eventData, ThemeFieldsByName[member]));
    }

    private static object? GetThemeValue(EventData? eventData, FieldInfo member)
    {
        object? holder =
            member.DeclaringType == typeof(EventData) ? eventData
            : member.DeclaringType == typeof(BoardCellData) ? eventData?.BoardSkin?.BoardCellData
            : eventData?.BoardSkin;
        return holder == null ? null : member.GetValue(holder);
    }

    private void ApplyThemeValue(object? value)
    {
        switch (value)
        {
            case Sprite sprite when Node.GetComponent<Picture>() is { } picture:
                // It brings its own colours.
                picture.Sprite = sprite;
                picture.Color = Color.White.WithAlpha(picture.Alpha);
                break;
            case Color color when Node.GetComponent<Visual>() is { } visual:
                visual.Color = color.WithAlpha(visual.Alpha);
                break;
            case string style when Node.GetComponent<Label>() is { } label:
                label.ApplyStyle(style);
                break;
        }
    }
}
