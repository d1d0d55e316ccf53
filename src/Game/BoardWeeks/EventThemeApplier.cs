using System.Reflection;

namespace RibbonRoom;

/// <summary>A part of the screen that decides for itself whether it wears an event's dress. Everything else does on that event's board.</summary>
public interface IEventDressed
{
    bool WearsEventDress { get; }
}

/// <summary>
/// Gives the picture or label of a view what an event has in its place. What the event leaves out keeps its usual look;
/// a picture without a usual look is there for events alone.
/// </summary>
public sealed class EventThemeApplier : Component
{
    private static readonly Dictionary<string, FieldInfo> Members = new[]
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
        set =>
            field = value.TrueForAll(Members.ContainsKey)
                ? value
                : throw new FormatException($"no event has a '{string.Join(' ', value)}'");
    } = [];

    private (Sprite? Sprite, Color Color, Color Outline) _usual;

    private static MasterController? Master => MasterController.Instance;

    protected override void OnCreate()
    {
        _usual = (Node.Get<Picture>()?.Sprite, Node.Get<Visual>()?.Color ?? Color.White, Node.Get<Label>()?.Outline ?? Color.Clear);
        if (Node.GetInParents<IEventDressed>()?.WearsEventDress ?? Master?.IsEventScene() == true)
            Wear(Master?.MasterFeatureHandler?.BoardWeekHandler?.GetShownEventData());
    }

    /// <summary>For all of what outlives a visit to the event; none brings back the usual look.</summary>
    public static void Dress(Node whole, EventData? look) => whole.GetAllInChildren<EventThemeApplier>().ForEach(part => part.Wear(look));

    private void Wear(EventData? look)
    {
        Node.Get<Picture>()?.Sprite = _usual.Sprite;
        Node.Get<Visual>()?.Color = _usual.Color;
        Node.Get<Label>()?.Outline = _usual.Outline;
        foreach (var member in Skin)
            Put(Find(look, Members[member]));
    }

    private static object? Find(EventData? look, FieldInfo member)
    {
        object? holder =
            member.DeclaringType == typeof(EventData) ? look
            : member.DeclaringType == typeof(BoardCellData) ? look?.BoardSkin?.BoardCellData
            : look?.BoardSkin;
        return holder == null ? null : member.GetValue(holder);
    }

    private void Put(object? dress)
    {
        switch (dress)
        {
            case Sprite sprite when Node.Get<Picture>() is { } picture:
                // It brings its own colours.
                (picture.Sprite, picture.Color) = (sprite, Color.White.WithAlpha(picture.Alpha));
                break;
            case Color color when Node.Get<Visual>() is { } visual:
                visual.Color = color.WithAlpha(visual.Alpha);
                break;
            case string style when Node.Get<Label>() is { } label:
                label.ApplyStyle(style);
                break;
        }
    }
}
