namespace RibbonRoom;

/// <summary>A page of the album in the table of contents.</summary>
public sealed class CardAlbumPageTile : Component
{
    public ComposedCardPicture PageArt = null!;
    public Picture Ribbon = null!;
    public Label NameText = null!;
    public ProgressBar CardProgressBar = null!;
    public Node CheckMark = null!;
    public NotificationBadge NotificationBadge = null!;
    public Button TileButton = null!;

    public void ShowPagePictureAndName(CardAlbum album, int categoryID)
    {
        var page = album.Content.GetPageTheme(categoryID);
        PageArt.ShowPictureParts(page.Backdrop, page.Picture);
        Ribbon.Color = Color.Parse(page.Color);
        NameText.Text = album.GetAlbumText($"key_category_{categoryID}");
        CardProgressBar.Node.SetActive(false);
        CheckMark.SetActive(false);
    }

    public void ShowPageWithProgress(CardAlbum album, CardCategoryConfig category)
    {
        ShowPagePictureAndName(album, category.ID);
        int taken = album.AlbumEntity.GetOwnedCardCount(category.ID);
        bool isFull = taken >= category.Cards.Length;
        CardProgressBar.Node.SetActive(!isFull);
        CardProgressBar.Initialize(category.Cards.Length, taken);
        CardProgressBar.UpdateProgressText();
        CheckMark.SetActive(isFull);
        NotificationBadge.ShowCount(album.AlbumEntity.GetNewCardCount(category.ID));
    }
}
