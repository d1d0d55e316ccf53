namespace RibbonRoom;

/// <summary>The album, with a table of contents that opens the pages.</summary>
public sealed partial class CardAlbumMainPopup : CardAlbumPopupBase, IPopupWithTutorial, IEventReceiver<CardAlbumEvents.StarCountChanged>
{
    private const float RowDelaySeconds = 0.1f,
        SmallAlbumScale = 1.45f;

    /// <summary>Albums with at most this many pages show larger tiles in two columns.</summary>
    private const int MaxPageCountOfSmallAlbum = 4;

    public Node TableOfContents = null!;
    public Node CardPages = null!;
    public Node ActiveHeader = null!;
    public Node FinishedHeader = null!;
    public Label FinishedText = null!;
    public Label GoalText = null!;
    public Node AlbumRewardsParent = null!;
    public ProgressBar CompletionBar = null!;
    public Node PageTilesParent = null!;
    public Button InfoButton = null!;
    public Node CloseButton = null!;
    public Button StarStoreButton = null!;
    public Label StarAmountText = null!;
    public NotificationBadge StarStoreBadge = null!;
    public Node StarStoreLock = null!;

    private bool CanBuyStarStoreChest => Handler.IsStarStoreOpen && Handler.CanAffordStarStoreChest();

    /// <summary>The back key first closes an enlarged card, then returns to the table of contents, then closes the popup.</summary>
    public override Action OnBackPressed => Handler.IsTutorialRunning ? DoNothing : GoBack;

    protected override string ReportNameSuffix => "main";

    public override void Initialize(CardAlbum handler)
    {
        base.Initialize(handler);
        TitleText?.Text = TitleText.Text.ToUpperInvariant();
        handler.AlbumEntity.IsTeaserShown = true;
        GoalText.Text = handler.GetAlbumText("key_main_popup_album_header_complete_info");
        ShowRewards(AlbumRewardsParent, handler.AlbumConfig.Reward);
        InitializePages();
        ShowTableOfContents();
        UpdateHeader();
        PlayTilesEntrance();
        EventBusRaiser.SavePlayerData();
    }

    public override bool IsOfferLostWhenDeclined => true;

    /// <summary>Warns the player before closing an ended album, because the star store closes with it.</summary>
    public override void OnCloseClicked()
    {
        if (IsAlbumOver && CanBuyStarStoreChest)
            DeclineOfferPopup.Open("cardcollection_last_chance", this, "key_star_store_close_title", "key_star_store_close_desc");
        else
            base.OnCloseClicked();
    }

    public void OnInfoClicked() => PopupManager.Open<CardAlbumInfoPopup>(popup => popup.Initialize(Handler));

    public void OnStarStoreClicked()
    {
        if (!Handler.IsStarStoreOpen)
        {
            AnimationPreset.ShakeLockedNode(StarStoreLock);
            return;
        }
        PopupManager.Open<CardAlbumStarStorePopup>(popup => popup.Initialize(Handler));
    }

    public Node? GetTutorialTarget(IFeatureWithTutorial feature, TutorialStepId step) =>
        feature != Handler ? null
        : step == TutorialStepId.AlbumPurpose ? PageTilesParent
        : step == TutorialStepId.AlbumInfoButton ? InfoButton.Node
        : null;

    public void OnEvent(CardAlbumEvents.StarCountChanged e) => UpdateStarAmount();

    /// <summary>If the player had started the album, shows how it ended.</summary>
    protected override void OnAlbumEnded()
    {
        UpdateHeader();
        if (!Handler.IsStarted)
            Close();
    }

    /// <summary>Closing the popup finishes an ended album for good.</summary>
    public override void OnPopupClosed()
    {
        base.OnPopupClosed();
        if (IsAlbumOver && Handler.EventRun.IsEndPopupDue)
            Handler.MarkAlbumEndSeen();
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        // The next tutorial step needs the info button, so the album must stay open.
        CloseButton.SetActive(!Handler.IsTutorialRunning);
        ShowNewPageAfterScrolling();
    }

    private void GoBack()
    {
        if (EnlargedCardOverlay.Node.Active)
            CloseEnlargedCard();
        else if (CardPages.Active)
            ShowTableOfContents();
        else
            OnCloseClicked();
    }

    private void ShowTableOfContents()
    {
        _currentPage = 0;
        TableOfContents.SetActive(true);
        CardPages.SetActive(false);
        var album = Handler.AlbumEntity;
        CompletionBar.Initialize(Handler.AlbumConfig.GetTotalCardCount(), album.GetTotalOwnedCardCount());
        CompletionBar.UpdateProgressText();
        if (PageTilesParent.ChildCount == 0)
            CreatePageTiles();
        foreach (var (tile, category) in PageTilesParent.Children.Zip(Handler.AlbumConfig.Categories))
            tile.GetComponent<CardAlbumPageTile>()!.ShowPageWithProgress(Handler, category);
        UpdateStarAmount();
    }

    private void CreatePageTiles()
    {
        if (Handler.AlbumConfig.Categories.Count <= MaxPageCountOfSmallAlbum)
        {
            PageTilesParent.GetComponent<Layout>()!.Columns = 2;
            PageTilesParent.Scale = new(SmallAlbumScale);
        }
        foreach (var category in Handler.AlbumConfig.Categories)
        {
            var tile = ViewFactory.Create<CardAlbumPageTile>(nameof(CardAlbumPageTile), PageTilesParent);
            tile.TileButton.Clicked += () => OpenPage(category.ID);
        }
    }

    private void UpdateHeader()
    {
        ActiveHeader.SetActive(!IsAlbumOver);
        FinishedHeader.SetActive(IsAlbumOver);
        if (IsAlbumOver)
            Countdown?.ShowFinished();
        UpdateStarAmount();
    }

    private void UpdateStarAmount()
    {
        StarAmountText.Text = $"{Handler.AlbumEntity.StarCount}";
        StarStoreBadge.HideBadge();
        StarStoreLock.SetActive(!Handler.IsStarStoreOpen);
        if (CanBuyStarStoreChest)
            StarStoreBadge.ShowHoppingBadge(showsText: false);
        FinishedText.Text = GetFinishedText();
    }

    private string GetFinishedText()
    {
        if (CanBuyStarStoreChest)
            return Handler.GetAlbumText("key_star_store_last_call", Handler.AlbumEntity.StarCount);
        if (Handler.AlbumEntity.IsAlbumRewardTaken)
            return Handler.GetAlbumText("key_main_popup_album_header_complete");
        if (Handler.DoesNextAlbumHaveSamePages)
            return Handler.GetAlbumText("key_main_popup_album_header_incomplete_again");
        return Handler.GetAlbumText("key_main_popup_album_header_incomplete");
    }

    /// <summary>Shows the tiles row by row.</summary>
    private void PlayTilesEntrance()
    {
        int columns = PageTilesParent.GetComponent<Layout>()!.Columns;
        foreach (var (i, tile) in PageTilesParent.Children.Index())
        {
            tile.SetScale(0);
            tile.ScaleTo(1, 0.32f).SetEase(Ease.OutBack).SetDelay(0.25f + RowDelaySeconds * (i / columns));
        }
    }
}
