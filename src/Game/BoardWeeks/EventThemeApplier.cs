using System.Reflection;

namespace RibbonRoom;

/// <summary>A part of the screen that decides whether the views in it use the event's theme.</summary>
public interface IEventThemed
{
    bool UsesEventTheme { get; }
}

/// <summary>
/// Replaces the sprite, color or text style of a view with the value from an event's theme, if there is one. A picture without a default
/// sprite is only visible with a theme.
/// </summary>
public sealed class EventThemeApplier : Component
{
    private static readonly IReadOnlyDictionary<string, FieldInfo> ThemeFieldsByName = new[]
    {
        typeof(BoardWeekThemeData),
        typeof(BoardConfigurableUIData),
        typeof(BoardCellData),
    }
        .SelectMany(type => type.GetFields())
        .ToDictionary(field => field.Name);

    /// <summary>
    /// The names of the theme values that are applied to this view. They are members of <see cref="BoardWeekThemeData"/>,
    /// <see cref="BoardConfigurableUIData"/> or <see cref="BoardCellData"/>.
    /// </summary>
    public List<string> Skin
    {
        get;
        set
        {
            if (!value.TrueForAll(ThemeFieldsByName.ContainsKey))
                throw new FormatException($"no event theme has a member '{string.Join(' ', value)}'");
            field = value;
        }
    } = [];

    private (Sprite? Sprite, Color Color, Color Outline) _defaultAppearance;

    private static GameRoot? GameRoot => GameRoot.Instance;

    protected override void OnCreate()
    {
        _defaultAppearance = (
            Node.GetComponent<Picture>()?.Sprite,
            Node.GetComponent<Visual>()?.Color ?? Color.White,
            Node.GetComponent<Label>()?.Outline ?? Color.Transparent
        );
        var themedParent = Node.GetComponentInParents<IEventThemed>();
        var usesEventTheme = themedParent != null ? themedParent.UsesEventTheme : GameRoot?.SceneData.IsEventBoardLoaded == true;
        if (usesEventTheme)
            ApplyTheme(GameRoot?.FeatureManager?.BoardWeekHandler?.GetShownEventTheme());
    }

    /// <summary>Applies a theme to views that stay loaded after the event; null restores the default appearance.</summary>
    public static void ApplyThemeToTree(Node root, BoardWeekThemeData? theme) =>
        root.GetComponentsInChildren<EventThemeApplier>().ForEach(part => part.ApplyTheme(theme));

    private void ApplyTheme(BoardWeekThemeData? theme)
    {
        Node.GetComponent<Picture>()?.Sprite = _defaultAppearance.Sprite;
        Node.GetComponent<Visual>()?.Color = _defaultAppearance.Color;
        Node.GetComponent<Label>()?.Outline = _defaultAppearance.Outline;
        foreach (var member in Skin)
            ApplyThemeValue(GetThemeValue(theme, ThemeFieldsByName[member]));
    }

    private static object? GetThemeValue(BoardWeekThemeData? theme, FieldInfo themeField)
    {
        object? holder =
            themeField.DeclaringType == typeof(BoardWeekThemeData) ? theme
            : themeField.DeclaringType == typeof(BoardCellData) ? theme?.BoardTheme?.BoardCellData
            : theme?.BoardTheme;
        return holder == null ? null : themeField.GetValue(holder);
    }

    private void ApplyThemeValue(object? value)
    {
        switch (value)
        {
            case Sprite sprite when Node.GetComponent<Picture>() is { } picture:
                // The theme's sprite has its own colors, so the picture is not tinted.
                picture.Sprite = sprite;
                picture.Color = Color.White.WithAlpha(picture.Alpha);
                break;
            case Color color when Node.GetComponent<Visual>() is { } visual:
                visual.Color = color.WithAlpha(visual.Alpha);
                break;
            case string style when Node.GetComponent<Label>() is { } label:
                label.ApplyNamedStyle(style);
                break;
        }
    }
}
