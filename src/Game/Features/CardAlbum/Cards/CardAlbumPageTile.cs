/*
 * Fills one tile of the album's contents from the page's theme and the album entity's counts.
 * ShowPageWithProgress starts with ShowPagePictureAndName, which hides both the bar and the check
 * mark, and then turns one of them on again. A caller that wants no progress, such as the reward
 * presentation of a full page, uses ShowPagePictureAndName alone.
 */
namespace RibbonRoom;

/// <summary>A tile in the album's table of contents, which represents one page.</summary>
public sealed class CardAlbumPageTile : Component
{
    public ComposedCardPicture PageArt = null!;
    public Picture Ribbon = null!;
    public Label NameText = null!;
    public ProgressBar CardProgressBar = null!;
    public Node CheckMark = null!;
    public NotificationBadge NotificationBadge = null!;
    public Button TileButton = null!;

    public void ShowPagePictureAndName(CardAlbum album, int pageId)
    {
        var page = album.Content.GetPageTheme(pageId);
        PageArt.ShowPictureParts(page.Backdrop, page.Picture);
        Ribbon.Color = Color.Parse(page.Color);
        NameText.Text = album.GetAlbumText($"key_category_{pageId}");
        CardProgressBar.Node.SetActive(false);
        CheckMark.SetActive(false);
    }

    public void ShowPageWithProgress(CardAlbum album, CardCategoryConfig pageConfig)
    {
        ShowPagePictureAndName(album, pageConfig.ID);
        int taken = album.AlbumEntity.GetOwnedCardCount(pageConfig.ID);
        // Of 9 cards, 8 owned leave the bar visible and 9 replace it with the check mark. A page
        // without cards counts as full, since 0 >= 0.
        bool isFull = taken >= pageConfig.Cards.Length;
        CardProgressBar.Node.SetActive(!isFull);
        CardProgressBar.Initialize(pageConfig.Cards.Length, taken);
        CardProgressBar.UpdateProgressText();
        CheckMark.SetActive(isFull);
        NotificationBadge.ShowCount(album.AlbumEntity.GetNewCardCount(pageConfig.ID));
    }
}
