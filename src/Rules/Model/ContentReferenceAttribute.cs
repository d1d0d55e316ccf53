namespace RibbonRoom;

/// <summary>
/// Marks a member whose text, or all text below it, refers to other content, so that <c>./dev content</c> checks the reference. Members of
/// the types <see cref="Sprite"/> and <see cref="Color"/> and item keys such as "11_3" need no attribute.
/// </summary>
/// <remarks>
/// The game itself does not use this attribute. It is not allowed on classes, because reading JSON creates all attributes of classes, which
/// would slow down startup.
/// </remarks>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class ContentReferenceAttribute(ContentReferenceKind kind) : Attribute
{
    public ContentReferenceKind Kind { get; } = kind;
}

public enum ContentReferenceKind
{
    Picture,
    Color,

    /// <summary>A picture composed of several parts, see <see cref="CardPicture"/>.</summary>
    CardPicture,
    Customer,
    Figure,
    View,

    /// <summary>A style from <c>content/views/styles.xml</c>.</summary>
    Style,
    Text,
    TextTable,
    Item,
    ItemSet,
    ItemFile,

    /// <summary>A sound effect, or the path of a music file that belongs to an event.</summary>
    Sound,
    Season,
    Album,
    BoardWeek,
    Event,

    /// <summary>The seasonal theme of an event.</summary>
    EventLook,
    Party,
    Offer,
    OfferKind,
    Product,
    Pack,
}
