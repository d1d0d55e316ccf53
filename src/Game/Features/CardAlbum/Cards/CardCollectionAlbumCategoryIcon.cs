/*
 * Fills a contents tile from a CardCollectionHandler. Show sets the picture, ribbon color and name
 * and hides the bar and the tick; ShowWithProgress calls it first and then turns on one of those
 * two. CardPageLook calls Show alone, for a tile without progress.
 */
namespace RibbonRoom;

/// <summary>A page of the album as its table of contents shows it.</summary>
public sealed class CardCollectionAlbumCategoryIcon : Component
{
    public CardPicture Art = null!;
    public Picture Ribbon = null!;
    public Label NameText = null!;
    public ProgressBar Progress = null!;
    public Node Tick = null!;
    public NotificationBadge NotificationBadge = null!;
    public Button TileButton = null!;

    /// <summary>Only the picture and the name.</summary>
    public void Show(CardCollectionHandler album, int categoryID)
    {
        var page = album.Content.PageOf(categoryID);
        Art.Show(page.Backdrop, page.Picture);
        Ribbon.Color = Color.Parse(page.Color);
        NameText.Text = album.Text($"key_category_{categoryID}");
        Progress.Node.SetActive(false);
        Tick.SetActive(false);
    }

    public void ShowWithProgress(CardCollectionHandler album, CardCategoryConfig category)
    {
        Show(album, category.ID);
        int taken = album.AlbumEntity.GetTakenCardCount(category.ID);
        // Uses >=, so a count above the number of cards is full as well, and so is a category with
        // no cards.
        bool isFull = taken >= category.Cards.Length;
        Progress.Node.SetActive(!isFull);
        Progress.Initialize(category.Cards.Length, taken);
        Progress.SetText();
        Tick.SetActive(isFull);
        NotificationBadge.ShowCount(album.AlbumEntity.GetCategoryNewCardCount(category.ID));
    }
}
