namespace RibbonRoom;

/// <summary>
/// Says what a member of the content names, or all texts below it, and so <c>./dev content</c> looks it up. A <see cref="Sprite"/> and a <see cref="Color"/>
/// need none, and neither does an item such as "11_3".
/// </summary>
/// <remarks>The game never asks. On a class it would cost a little at the start, as reading JSON makes all attributes of classes.</remarks>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class ContentReferenceAttribute(ContentReferenceKind kind) : Attribute
{
    public ContentReferenceKind Kind { get; } = kind;
}

/// <summary>What content names. Item sets, board weeks, events and parties have numbers.</summary>
public enum ContentReferenceKind
{
    Picture,
    Color,

    /// <summary>Composed of several, as <see cref="CardPicture"/> tells.</summary>
    CardPicture,
    Customer,
    Figure,
    View,

    /// <summary>Of <c>content/views/styles.xml</c>.</summary>
    Style,
    Text,
    TextTable,
    Item,
    ItemSet,
    ItemFile,

    /// <summary>Or the place of an event's own tune.</summary>
    Sound,
    Season,
    Album,
    BoardWeek,
    Event,

    /// <summary>Of an event, for a time of year.</summary>
    EventLook,
    Party,
    Offer,
    OfferKind,
    Product,
    Pack,
}
