namespace RibbonRoom;

/// <summary>
/// The theme of an album: its pictures, texts and tutorial, from <c>content/albums</c> or a content pack. Cards and rewards are in the
/// remote config.
/// </summary>
public sealed class CardAlbumContent
{
    /// <summary>The table with the album's own texts, such as "Gossip" for "Gossip/key_category_1".</summary>
    [ContentReference(ContentReferenceKind.TextTable)]
    public string TextTable { get; set; } = "";

    /// <summary>The first step of the tutorial, which several albums may share.</summary>
    public int MainTutorialIndex { get; set; }

    public List<int> SequentialTutorialIndexes { get; set; } = [];

    [ContentReference(ContentReferenceKind.Picture)]
    public string Book { get; set; } = "cards/book";

    /// <summary>The picture of the open album, which is drawn behind the pages and lists.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public string Paper { get; set; } = "cards/pages";

    /// <summary>The background of the start, teaser and reminder popups.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public string NewsScene { get; set; } = "cards/salon";

    [ContentReference(ContentReferenceKind.Customer)]
    public string Teller { get; set; } = "woman-bob";

    [ContentReference(ContentReferenceKind.Customer)]
    public string Listener { get; set; } = "granny-bun";

    /// <summary>The pages in the order of the config. A small album has four.</summary>
    public List<CardAlbumPageTheme> Pages { get; set; } = [];

    /// <returns>Null if the album's content is not installed.</returns>
    /// <param name="contentLabel">
    /// The label from the remote config. It must be a plain file name, so that it cannot point outside the folder.
    /// </param>
    public static CardAlbumContent? FindByContentLabel(string contentLabel)
    {
        var isSafeFileName = contentLabel.All(letter => char.IsAsciiLetterOrDigit(letter) || letter == '_');
        if (!isSafeFileName)
            return null;
        return Assets.ParseOrNull($"albums/{contentLabel}.json", Parse);
    }

    public static CardAlbumContent Parse(string json)
    {
        var album = JsonConvert.DeserializeObject<CardAlbumContent>(json);
        return album is { Pages.Count: > 0 } ? album : throw new JsonException("The album has no pages");
    }

    public CardAlbumPageTheme GetPageTheme(int pageId) => Pages[Math.Clamp(pageId, 1, Pages.Count) - 1];
}

public sealed class CardAlbumPageTheme
{
    /// <summary>The background of the page's pictures.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public string Backdrop { get; set; } = "";

    /// <summary>The color of the page's ribbon and name plates.</summary>
    [ContentReference(ContentReferenceKind.Color)]
    public string Color { get; set; } = "#FFFFFF";

    /// <summary>The page's picture, in the format of <c>ComposedCardPicture</c>.</summary>
    [ContentReference(ContentReferenceKind.CardPicture)]
    public string Picture { get; set; } = "";

    [ContentReference(ContentReferenceKind.CardPicture)]
    public List<string> Cards { get; set; } = [];
}
