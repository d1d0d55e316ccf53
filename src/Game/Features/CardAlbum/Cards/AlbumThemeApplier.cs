namespace RibbonRoom;

/// <summary>Gives a picture or figure of a view what the player's album has in its place.</summary>
public sealed class AlbumThemeApplier : Component
{
    /// <summary>A member of <see cref="CardAlbumContent"/>.</summary>
    public string Part { get; set; } = "";

    protected override void OnCreate()
    {
        if (CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler is not { } album)
            return;
        var art = Part switch
        {
            nameof(CardAlbumContent.Book) => album.Content.Book,
            nameof(CardAlbumContent.Paper) => album.Content.Paper,
            nameof(CardAlbumContent.NewsScene) => album.Content.NewsScene,
            nameof(CardAlbumContent.Teller) => CardPicture.Customers + album.Content.Teller,
            nameof(CardAlbumContent.Listener) => CardPicture.Customers + album.Content.Listener,
            _ => throw new FormatException($"no album has a '{Part}'"),
        };
        Node.Get<Picture>()?.Sprite = Sprite.Get(art);
        Node.Get<Figure>()?.Art = art;
    }
}
