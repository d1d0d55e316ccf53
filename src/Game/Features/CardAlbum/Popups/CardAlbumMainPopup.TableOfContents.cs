/*
 * Shows the album's overall progress and the page tiles, and leads to the pages.
 * ShowTableOfContents runs on opening and on each return from the pages; it creates the tiles the
 * first time and afterwards only refreshes them. PlayTilesEntrance animates existing tiles, so it
 * must run after that.
 */
namespace RibbonRoom;

// The table of contents, with a tile for each page of the album.
public sealed partial class CardAlbumMainPopup
{
    private void ShowTableOfContents()
    {
        _currentPageNumber = 0;
        TableOfContents.SetActive(true);
        CardPages.SetActive(false);
        var album = Album.AlbumEntity;
        CompletionBar.Initialize(Album.AlbumConfig.GetTotalCardCount(), album.GetTotalOwnedCardCount());
        CompletionBar.UpdateProgressText();
        // Tiles are made once, since more would break the pairing with categories below.
        if (PageTilesParent.ChildCount == 0)
            CreatePageTiles();
        foreach (var (tile, category) in PageTilesParent.Children.Zip(Album.AlbumConfig.Categories))
            tile.GetComponent<CardAlbumPageTile>()!.ShowPageWithProgress(Album, category);
        UpdateStarAmount();
    }

    private void CreatePageTiles()
    {
        // Four pages get two enlarged columns; five keep the layout as it was set up.
        if (Album.AlbumConfig.Categories.Count <= MaxPageCountOfSmallAlbum)
        {
            PageTilesParent.GetComponent<Layout>()!.Columns = 2;
            PageTilesParent.Scale = new(SmallAlbumScale);
        }
        foreach (var category in Album.AlbumConfig.Categories)
        {
            var tile = ViewFactory.Create<CardAlbumPageTile>(nameof(CardAlbumPageTile), PageTilesParent);
            tile.TileButton.Clicked += () => OpenPage(pageNumber: category.ID);
        }
    }

    /// <summary>Shows the tiles row by row.</summary>
    private void PlayTilesEntrance()
    {
        // Integer division gives a row one shared delay: with 3 columns, tiles 0 to 2 wait 0.25
        // seconds and tiles 3 to 5 wait 0.35.
        int columns = PageTilesParent.GetComponent<Layout>()!.Columns;
        foreach (var (i, tile) in PageTilesParent.Children.Index())
        {
            tile.SetScale(0);
            tile.ScaleTo(1, 0.32f).SetEase(Ease.OutBack).SetDelay(0.25f + SecondsBetweenTileRows * (i / columns));
        }
    }
}
