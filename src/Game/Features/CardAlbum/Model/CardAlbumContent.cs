namespace RibbonRoom;

/// <summary>What an album looks like. Its numbers are remote; this lies in <c>content/albums</c>, or comes in a pack.</summary>
public sealed class CardAlbumContent
{
    /// <summary>The table that words the album's texts: "Gossip/key_category_1".</summary>
    [ContentReference(ContentReferenceKind.TextTable)]
    public string TextTable { get; set; } = "";

    /// <summary>The lesson that comes with it. Albums that share one explain themselves once.</summary>
    public int MainTutorialIndex { get; set; }

    public List<int> SequentialTutorialIndexes { get; set; } = [];

    /// <summary>The closed book, on icons and in its news.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public string Book { get; set; } = "cards/book";

    /// <summary>The open one, on which pages and lists lie.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public string Paper { get; set; } = "cards/pages";

    /// <summary>The scene in which its news is told, and the two customers who tell it.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public string NewsScene { get; set; } = "cards/salon";

    [ContentReference(ContentReferenceKind.Customer)]
    public string Teller { get; set; } = "woman-bob";

    [ContentReference(ContentReferenceKind.Customer)]
    public string Listener { get; set; } = "granny-bun";

    /// <summary>In the order of the configured pages. A small book has four.</summary>
    public List<CardAlbumPageTheme> Pages { get; set; } = [];

    /// <returns>None while the album's content is not here.</returns>
    /// <param name="label">Comes from the service, and must not lead out of the folder.</param>
    public static CardAlbumContent? FindByLabel(string label)
    {
        var isSafeFileName = label.All(letter => char.IsAsciiLetterOrDigit(letter) || letter == '_');
        if (!isSafeFileName)
            return null;
        var json = Assets.ReadTextOrNull($"albums/{label}.json");
        return json == null ? null : Parse(json);
    }

    public static CardAlbumContent Parse(string json)
    {
        var album = JsonConvert.DeserializeObject<CardAlbumContent>(json);
        return album is { Pages.Count: > 0 } ? album : throw new JsonException("It has no pages");
    }

    public CardAlbumPageTheme GetPage(int categoryID) => Pages[Math.Clamp(categoryID, 1, Pages.Count) - 1];
}

/// <summary>The look of one page.</summary>
public sealed class CardAlbumPageTheme
{
    /// <summary>The scene behind its pictures.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public string Backdrop { get; set; } = "";

    /// <summary>Of its ribbon and name plates.</summary>
    [ContentReference(ContentReferenceKind.Color)]
    public string Color { get; set; } = "#FFFFFF";

    /// <summary>Composed as <see cref="CardPicture"/> tells.</summary>
    [ContentReference(ContentReferenceKind.CardPicture)]
    public string Picture { get; set; } = "";

    [ContentReference(ContentReferenceKind.CardPicture)]
    public List<string> Cards { get; set; } = [];
}
