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
    internal const string CustomerArtFolder = "figures/customers/";

    public void Show(string backdrop, string parts)
    {
        Node.DestroyChildren();
        CreatePartNode("Backdrop", Vector2.Zero, Node.Size)
            .AddComponent<Picture>(picture => (picture.Sprite, picture.Fit) = (Sprite.Get(backdrop), PictureFit.Stretch));
        foreach (var part in SplitParts(parts))
            AddPart(part);
    }

    /// <summary>The art that a composition takes, by the names of sprites.</summary>
    public static IEnumerable<string> GetArtNames(string parts) => SplitParts(parts).Select(words => GetArtName(words[0]));

    /// <summary>The first part without a place and a size, or with anything else than numbers there.</summary>
    public static string? FindBrokenPart(string parts) =>
        SplitParts(parts)
            .Where(words => words.Length < 4 || !words.Skip(1).All(word => float.TryParse(word, CultureInfo.InvariantCulture, out _)))
            .Select(words => string.Join(' ', words))
            .FirstOrDefault();

    private static IEnumerable<string[]> SplitParts(string parts) =>
        parts
            .Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
            .Select(part => part.Split(' ', StringSplitOptions.RemoveEmptyEntries));

    private static string GetArtName(string name) =>
        char.IsDigit(name[0]) ? $"items/{name}"
        : Sprite.Exists(CustomerArtFolder + name.Split(':')[0]) ? CustomerArtFolder + name.Split(':')[0]
        : name;

    private void AddPart(string[] words)
    {
        float[] numbers = [.. words.Skip(1).Select(word => float.Parse(word, CultureInfo.InvariantCulture))];
        float unit = Node.Size.X / 100;
        var part = CreatePartNode(words[0], new Vector2(numbers[0], numbers[1]) * unit, new Vector2(MathF.Abs(numbers[2]) * unit));
        part.Rotation = numbers.ElementAtOrDefault(3);
        part.Flipped = numbers[2] < 0;
        var art = GetArtName(words[0]);
        if (!art.StartsWith(CustomerArtFolder, StringComparison.Ordinal))
            part.AddComponent<Picture>(picture => picture.Sprite = Sprite.Get(art));
        else
            part.AddComponent<Figure>(figure =>
            {
                (figure.Data, figure.Art, figure.IsFrozen) = (FigureData.Get("customer"), art, true);
                figure.Clip = words[0].Split(':').ElementAtOrDefault(1);
            });
    }

    private Node CreatePartNode(string name, Vector2 place, Vector2 size) => new(name, Node) { Size = size, AnchoredPosition = place };
}
