/*
 * Shows the album as a book, with a contents view of progress and category tiles, and the pages of
 * cards behind them. Initialize builds the pages first, then the contents, and plays the tiles
 * last, because ShowContents is what creates them. Going back leaves one layer at a time: enlarged
 * card, page, book. When the album ends the book can stay open with a closing text, and shutting
 * it then finishes the album if a goodbye is due.
 */
namespace RibbonRoom;

/// <summary>The book: a table of contents, and behind each picture a page of cards.</summary>
public sealed partial class CardCollectionMainPopup
    : CardCollectionPopup,
        ITutorialPopup,
        IEventReceiver<CardCollectionEvent.StarCountChanged>
{
    private const float RowGap = 0.1f,
        SmallBookScale = 1.45f;

    /// <summary>So few pages stand two by two, and larger.</summary>
    private const int SmallBook = 4;

    public Node AlbumPage = null!;
    public Node CategoriesPage = null!;
    public Node ActiveHeader = null!;
    public Node FinishedHeader = null!;
    public Label FinishedText = null!;
    public Label GoalText = null!;
    public Node AlbumRewards = null!;
    public ProgressBar CompletionBar = null!;
    public Node Tiles = null!;
    public Button InfoButton = null!;
    public Node CloseButton = null!;
    public Button StarStoreButton = null!;
    public Label StarAmountText = null!;
    public NotificationBadge StarStoreBadge = null!;
    public Node StarStoreLock = null!;

    /// <summary>
    /// True while the shop is open and a chest can still be opened. It decides the warning on
    /// closing, the badge and the final text.
    /// </summary>
    private bool StillBuysChests => Handler.IsStarStoreOpen && Handler.CanOpenStarStoreChest();

    /// <summary>The back key first closes an enlarged card, then turns back to the contents.</summary>
    public override Action BackAction => Handler.IsTutorialRunning ? StayOpen : GoBack;

    protected override string Kind => "main";

    public override void Initialize(CardCollectionHandler handler)
    {
        base.Initialize(handler);
        TitleText?.Text = TitleText.Text.ToUpperInvariant();
        handler.AlbumEntity.IsTeaserShown = true;
        GoalText.Text = handler.Text("key_main_popup_album_header_complete_info");
        ShowRewards(AlbumRewards, handler.Album.Reward);
        InitializePages();
        ShowContents();
        ShowEnd();
        PlayTiles();
        EventBusRaiser.SaveBoard();
    }

    public override bool IsLostByGivingUp => true;

    /// <summary>The star shop closes with the book of an album that is over.</summary>
    public override void ClosePopupClick()
    {
        // Closing an ended album while a chest can still be opened goes through a last-chance
        // popup, which is given this one.
        if (IsAlbumOver && StillBuysChests)
            CommonLastChancePopup.Open("cardcollection_last_chance", this, "key_star_store_close_title", "key_star_store_close_desc");
        else
            base.ClosePopupClick();
    }

    public void OnInfoClicked() => PopupManager.Open<CardCollectionInfoPopup>(popup => popup.Initialize(Handler));

    public void OnStarStoreClicked()
    {
        if (!Handler.IsStarStoreOpen)
        {
            AnimationLoop.Refuse(StarStoreLock);
            return;
        }
        PopupManager.Open<CardCollectionStarStorePopup>(popup => popup.Initialize(Handler));
    }

    /// <summary>
    /// Other features and all other steps get null, so the book offers a target for two album
    /// lessons and no more.
    /// </summary>
    public Node? GetTutorialTarget(ITutorialHandler feature, TutorialIndex step) =>
        feature != Handler ? null
        : step == TutorialIndex.AlbumPurpose ? Tiles
        : step == TutorialIndex.AlbumInfoButton ? InfoButton.Node
        : null;

    public void OnEvent(CardCollectionEvent.StarCountChanged e) => ShowStars();

    /// <summary>The book stays, and tells how it ended.</summary>
    protected override void OnAlbumEnded()
    {
        ShowEnd();
        // The book stays open only while the handler still counts as started.
        if (!Handler.IsStarted)
            Close();
    }

    /// <summary>With the closed book the album is over for good.</summary>
    public override void OnPopupClosed()
    {
        base.OnPopupClosed();
        // Both conditions must hold, so closing the book in mid-album leaves the album running.
        if (IsAlbumOver && Handler.Turn.IsGoodbyeDue)
            Handler.FinishCompletely();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        // The lesson leads on to the help, and not out of the book.
        CloseButton.SetActive(!Handler.IsTutorialRunning);
        WatchPages();
    }

    private void GoBack()
    {
        if (Highlight.Node.Active)
            CloseHighlight();
        else if (CategoriesPage.Active)
            ShowContents();
        else
            ClosePopupClick();
    }

    private void ShowContents()
    {
        // Pages count from 1, so 0 stands for no page in view.
        _shownPage = 0;
        AlbumPage.SetActive(true);
        CategoriesPage.SetActive(false);
        var album = Handler.AlbumEntity;
        CompletionBar.Initialize(Handler.Album.GetTotalCardCount(), album.GetTotalTakenCardCount());
        CompletionBar.SetText();
        // Four categories get two columns at 1.45 times the size; from five on the layout keeps
        // its own values.
        if (Handler.Album.Categories.Count <= SmallBook)
            (Tiles.Get<Layout>()!.Columns, Tiles.Scale) = (2, new(SmallBookScale));
        // Tiles are made on the first call, and later calls only refresh them. A click passes the
        // category's ID as the page number, and OpenPage takes it as a position in _pages, so the
        // IDs have to run from 1 in list order.
        if (Tiles.ChildCount == 0)
            foreach (var category in Handler.Album.Categories)
                Views.Create<CardCollectionAlbumCategoryIcon>(nameof(CardCollectionAlbumCategoryIcon), Tiles).TileButton.Clicked += () =>
                    OpenPage(category.ID);
        // Tile and category are paired by order, which holds because the tiles were created from
        // this same list.
        foreach (var (tile, category) in Tiles.Children.Zip(Handler.Album.Categories))
            tile.Get<CardCollectionAlbumCategoryIcon>()!.ShowWithProgress(Handler, category);
        ShowStars();
    }

    private void ShowEnd()
    {
        ActiveHeader.SetActive(!IsAlbumOver);
        FinishedHeader.SetActive(IsAlbumOver);
        if (IsAlbumOver)
            Countdown?.ArrangeFinished();
        ShowStars();
    }

    private void ShowStars()
    {
        StarAmountText.Text = $"{Handler.AlbumEntity.StarCount}";
        // The badge is always taken down first and put up again only if a chest can still be
        // opened, so it follows the star count both ways.
        StarStoreBadge.StopNotification();
        StarStoreLock.SetActive(!Handler.IsStarStoreOpen);
        if (StillBuysChests)
            StarStoreBadge.StartNotification(isText: false);
        // The first match wins: a chest still to be opened, then a completed album, then an
        // incomplete one that begins anew, and last one that does not.
        FinishedText.Text = StillBuysChests
            ? Handler.Text("key_star_store_last_call", Handler.AlbumEntity.StarCount)
            : Handler.Text(
                Handler.AlbumEntity.IsAlbumRewardTaken ? "key_main_popup_album_header_complete"
                : Handler.BeginsAnew ? "key_main_popup_album_header_incomplete_again"
                : "key_main_popup_album_header_incomplete"
            );
    }

    /// <summary>Row by row.</summary>
    private void PlayTiles()
    {
        int columns = Tiles.Get<Layout>()!.Columns;
        foreach (var (i, tile) in Tiles.Children.Index())
        {
            tile.SetScale(0);
            // The integer division gives the row: with three columns tiles 0 to 2 start after 0.25
            // seconds, 3 to 5 after 0.35 and 6 to 8 after 0.45.
            tile.ScaleTo(1, 0.32f).With(Ease.OutBack).Delay(0.25f + RowGap * (i / columns));
        }
    }
}
