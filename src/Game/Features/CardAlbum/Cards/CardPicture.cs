using System.Globalization;

namespace RibbonRoom;

/// <summary>Composes a picture before a scene, from what the game has drawn for its items and customers.</summary>
/// <remarks>
/// Parts stand one before the other, parted by ";": a name, the place from the middle, the size, and a rotation, all in hundredths of the
/// picture's width. "11_5 0 -8 60 12" is an item, "granny-bun:CALM 20 -10 80" a customer with a mood of <c>figures/customer</c>, and
/// anything else a picture. A negative size mirrors it.
/// </remarks>
public sealed class CardPicture : Component
{
    internal const string Customers = "figures/customers/";

    public void Show(string backdrop, string parts)
    {
        Node.DestroyChildren();
        Part("Backdrop", Vector2.Zero, Node.Size)
            .Add<Picture>(picture => (picture.Sprite, picture.Fit) = (Sprite.Get(backdrop), PictureFit.Stretch));
        foreach (var part in Split(parts))
            Add(part);
    }

    /// <summary>The art that a composition takes, by the names of sprites.</summary>
    public static IEnumerable<string> ArtIn(string parts) => Split(parts).Select(words => ArtOf(words[0]));

    /// <summary>The first part without a place and a size, or with anything else than numbers there.</summary>
    public static string? FindBrokenPart(string parts) =>
        Split(parts)
            .Where(words => words.Length < 4 || !words.Skip(1).All(word => float.TryParse(word, CultureInfo.InvariantCulture, out _)))
            .Select(words => string.Join(' ', words))
            .FirstOrDefault();

    private static IEnumerable<string[]> Split(string parts) =>
        parts
            .Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
            .Select(part => part.Split(' ', StringSplitOptions.RemoveEmptyEntries));

    private static string ArtOf(string name) =>
        char.IsDigit(name[0]) ? $"items/{name}"
        : Sprite.Exists(Customers + name.Split(':')[0]) ? Customers + name.Split(':')[0]
        : name;

    private void Add(string[] words)
    {
        float[] numbers = [.. words.Skip(1).Select(word => float.Parse(word, CultureInfo.InvariantCulture))];
        float unit = Node.Size.X / 100;
        var part = Part(words[0], new Vector2(numbers[0], numbers[1]) * unit, new Vector2(MathF.Abs(numbers[2]) * unit));
        part.Rotation = numbers.ElementAtOrDefault(3);
        part.Flipped = numbers[2] < 0;
        var art = ArtOf(words[0]);
        if (!art.StartsWith(Customers, StringComparison.Ordinal))
            part.Add<Picture>(picture => picture.Sprite = Sprite.Get(art));
        else
            part.Add<Figure>(figure =>
            {
                (figure.Data, figure.Art, figure.Frozen) = (FigureData.Get("customer"), art, true);
                figure.Clip = words[0].Split(':').ElementAtOrDefault(1);
            });
    }

    private Node Part(string name, Vector2 place, Vector2 size) => new(name, Node) { Size = size, AnchoredPosition = place };
}
