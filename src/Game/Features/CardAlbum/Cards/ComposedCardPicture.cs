using System.Globalization;

namespace RibbonRoom;

/// <summary>Composes a card's picture from existing pictures.</summary>
/// <remarks>
/// The parts are separated by ";". Each has a name, a position relative to the center, a size, and optionally a rotation. Positions and
/// sizes are hundredths of the picture's width. "11_5 0 -8 60 12" is an item, "granny-bun:CALM 20 -10 80" a customer with a mood of
/// <c>figures/customer</c>, and anything else a picture. A negative size mirrors the part.
/// </remarks>
public sealed class ComposedCardPicture : Component
{
    internal const string CustomerArtFolder = "figures/customers/";

    public void ShowPictureParts(string backdropSpriteName, string partsDescription)
    {
        Node.DestroyChildren();
        CreatePartNode("Backdrop", Vector2.Zero, Node.Size)
            .AddComponent<Picture>(picture =>
            {
                picture.Sprite = Sprite.Get(backdropSpriteName);
                picture.Fit = PictureFit.Stretch;
            });
        foreach (var part in SplitParts(partsDescription))
            AddPicturePart(part);
    }

    /// <summary>Returns the names of the sprites that a composition uses.</summary>
    public static IEnumerable<string> GetSpriteNames(string partsDescription) =>
        SplitParts(partsDescription).Select(words => GetSpriteName(words[0]));

    /// <summary>Returns the first part without a valid position and size, or null.</summary>
    public static string? FindInvalidPart(string partsDescription)
    {
        var brokenPart = SplitParts(partsDescription).FirstOrDefault(words => words.Length < 4 || !words.Skip(1).All(IsNumber));
        return brokenPart == null ? null : string.Join(' ', brokenPart);

        static bool IsNumber(string word) => float.TryParse(word, CultureInfo.InvariantCulture, out _);
    }

    private static IEnumerable<string[]> SplitParts(string partsDescription) =>
        partsDescription
            .Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries)
            .Select(part => part.Split(' ', StringSplitOptions.RemoveEmptyEntries));

    private static string GetSpriteName(string partName)
    {
        if (char.IsDigit(partName[0]))
            return $"items/{partName}";
        var customerArt = CustomerArtFolder + partName.Split(':')[0];
        return Sprite.Exists(customerArt) ? customerArt : partName;
    }

    private void AddPicturePart(string[] nameAndNumbers)
    {
        var name = nameAndNumbers[0];
        float[] numbers = [.. nameAndNumbers.Skip(1).Select(word => float.Parse(word, CultureInfo.InvariantCulture))];
        var (x, y, signedSize) = (numbers[0], numbers[1], numbers[2]);
        float rotation = numbers.ElementAtOrDefault(3);
        float unit = Node.Size.X / 100;
        var part = CreatePartNode(name, new Vector2(x, y) * unit, new Vector2(MathF.Abs(signedSize) * unit));
        part.Rotation = rotation;
        part.Flipped = signedSize < 0;
        var art = GetSpriteName(name);
        var isCustomer = art.StartsWith(CustomerArtFolder, StringComparison.Ordinal);
        if (isCustomer)
            AddCustomerFigure(part, art, clip: name.Split(':').ElementAtOrDefault(1));
        else
            part.AddComponent<Picture>(picture => picture.Sprite = Sprite.Get(art));
    }

    private static void AddCustomerFigure(Node part, string art, string? clip) =>
        part.AddComponent<Figure>(figure =>
        {
            figure.Data = FigureData.Get("customer");
            figure.Art = art;
            figure.IsFrozen = true;
            figure.Clip = clip;
        });

    private Node CreatePartNode(string partName, Vector2 position, Vector2 size) =>
        new(partName, Node) { Size = size, AnchoredPosition = position };
}
