/*
 * Sets the node's Picture or Figure from the album that is current when the component is created.
 * OnCreate reads ThemePropertyName once, so the name must be set before then, and a later change
 * of album is not followed.
 */
namespace RibbonRoom;

/// <summary>Shows a picture or figure from the current album's theme.</summary>
public sealed class CardAlbumThemeApplier : Component
{
    /// <summary>The name of a property of <see cref="CardAlbumContent"/>.</summary>
    public string ThemePropertyName { get; set; } = "";

    protected override void OnCreate()
    {
        // Without a current album the node keeps its art, and an unknown property name goes
        // unnoticed too.
        if (CardAlbumManager.Current?.CurrentAlbum is not { } album)
            return;
        // Teller and Listener hold names inside the customer folder and need its prefix; the other
        // values are used as they are.
        var art = ThemePropertyName switch
        {
            nameof(CardAlbumContent.Book) => album.Content.Book,
            nameof(CardAlbumContent.Paper) => album.Content.Paper,
            nameof(CardAlbumContent.NewsScene) => album.Content.NewsScene,
            nameof(CardAlbumContent.Teller) => ComposedCardPicture.CustomerArtFolder + album.Content.Teller,
            nameof(CardAlbumContent.Listener) => ComposedCardPicture.CustomerArtFolder + album.Content.Listener,
            _ => throw new FormatException($"no album has a '{ThemePropertyName}'"),
        };
        Node.GetComponent<Picture>()?.Sprite = Sprite.Get(art);
        Node.GetComponent<Figure>()?.Art = art;
    }
}
