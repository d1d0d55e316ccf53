/*
 * Runs the album's main popup: its opening, header, star display, back navigation and behavior
 * when the album ends. Initialize builds the pages and tiles, after which UpdateEveryFrame watches
 * for the album's end and for scrolling. The base class keeps IsAlbumShownAsOver, which selects
 * the header and decides what closing does. Star changes arrive as events and refresh only the
 * star-related parts.
 */
namespace RibbonRoom;

/// <summary>The album, with a table of contents that opens the pages.</summary>
public sealed partial class CardAlbumMainPopup : CardAlbumPopupBase, IPopupWithTutorial, IEventReceiver<CardAlbumEvents.StarCountChanged>
{
    private const float SecondsBetweenTileRows = 0.1f,
        SmallAlbumScale = 1.45f;

    /// <summary>Albums with at most this many pages show larger tiles in two columns.</summary>
    private const int MaxPageCountOfSmallAlbum = 4;

    public Node TableOfContents = null!;
    public Node CardPages = null!;
    public Node ActiveAlbumHeader = null!;
    public Node FinishedAlbumHeader = null!;
    public Label FinishedAlbumText = null!;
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

    /// <summary>
    /// Drives the badge, the closing warning and the finished text, so these three agree.
    /// </summary>
    private bool CanBuyStarStoreChest => Album.IsStarStoreOpen && Album.CanAffordStarStoreChest();

    /// <summary>The back key first closes an enlarged card, then returns to the table of contents, then closes the popup.</summary>
    public override Action EscapeOrOutsideClickAction => Album.IsTutorialRunning ? DoNothing : GoBackOneStep;

    protected override string NameSuffixForAnalytics => "main";

    /// <summary>
    /// The order matters: the base sets Album, which the later steps read, and the tiles must exist
    /// before their entrance plays. The save is requested last, after the teaser flag has changed.
    /// </summary>
    public override void Initialize(CardAlbum album)
    {
        base.Initialize(album);
        // Changes the title that the base has just set, so it cannot come earlier.
        TitleText?.Text = TitleText.Text.ToUpperInvariant();
        album.AlbumEntity.IsTeaserShown = true;
        GoalText.Text = album.GetAlbumText("key_main_popup_album_header_complete_info");
        ShowRewards(AlbumRewardsParent, album.AlbumConfig.Reward);
        InitializePages();
        ShowTableOfContents();
        UpdateHeader();
        PlayTilesEntrance();
        EventRaiser.RequestPlayerDataSave();
    }

    public override bool IsOfferLostWhenDeclined => true;

    /// <summary>Warns the player before closing an ended album, because the star store closes with it.</summary>
    public override void OnCloseClicked()
    {
        // Without an affordable chest, or while the album still runs, nothing is lost and the
        // popup closes normally.
        if (IsAlbumShownAsOver && CanBuyStarStoreChest)
            DeclineOfferPopup.Open("cardcollection_last_chance", this, "key_star_store_close_title", "key_star_store_close_desc");
        else
            base.OnCloseClicked();
    }

    public void OnInfoClicked() => PopupManager.Open<CardAlbumInfoPopup>(popup => popup.Initialize(Album));

    public void OnStarStoreClicked()
    {
        if (!Album.IsStarStoreOpen)
        {
            AnimationPreset.ShakeToShowNodeIsLocked(StarStoreLock);
            return;
        }
        PopupManager.Open<CardAlbumStarStorePopup>(popup => popup.Initialize(Album));
    }

    /// <summary>
    /// Returns null for another feature, and for steps that point at nothing in this popup.
    /// </summary>
    public Node? FindNodeForTutorialStep(IFeatureWithTutorial feature, TutorialStepId step) =>
        feature != Album ? null
        : step == TutorialStepId.AlbumPurpose ? PageTilesParent
        : step == TutorialStepId.AlbumInfoButton ? InfoButton.Node
        : null;

    public void OnEvent(CardAlbumEvents.StarCountChanged e) => UpdateStarAmount();

    /// <summary>If the player had started the album, shows how it ended.</summary>
    protected override void OnAlbumEnded()
    {
        // The base has already set IsAlbumShownAsOver, so this switches to the finished header.
        // The base calls this method once, when it first notices the end while the popup is open.
        UpdateHeader();
        if (!Album.IsStarted)
            Close();
    }

    /// <summary>Closing the popup finishes an ended album for good.</summary>
    public override void OnPopupClosed()
    {
        base.OnPopupClosed();
        // An album that ran out without this popup noticing is not marked, so its end is still
        // unseen.
        if (IsAlbumShownAsOver && Album.EventRun.IsEndPopupDue)
            Album.MarkAlbumEndSeen();
    }

    protected override void UpdateEveryFrame()
    {
        // Runs first because it may notice the album's end and change the header or close the
        // popup.
        base.UpdateEveryFrame();
        // The next tutorial step needs the info button, so the album must stay open.
        CloseButton.SetActive(!Album.IsTutorialRunning);
        ShowNewPageAfterScrolling();
    }

    private void GoBackOneStep()
    {
        // Checked before the pages, which stay active beneath an enlarged card. While a card is
        // still shrinking the overlay is active too, so a back press then does nothing instead of
        // leaving the page.
        if (EnlargedCardOverlay.Node.Active)
            CloseEnlargedCard();
        else if (CardPages.Active)
            ShowTableOfContents();
        else
            OnCloseClicked();
    }

    private void UpdateHeader()
    {
        ActiveAlbumHeader.SetActive(!IsAlbumShownAsOver);
        FinishedAlbumHeader.SetActive(IsAlbumShownAsOver);
        // The base stops updating the countdown once the album is over, so the final text is set
        // here.
        if (IsAlbumShownAsOver)
            Countdown?.ShowFinishedText();
        UpdateStarAmount();
    }

    private void UpdateStarAmount()
    {
        StarAmountText.Text = NumberFormatter.Format(Album.AlbumEntity.StarCount);
        // Hidden first, so the badge disappears when the stars no longer buy a chest.
        StarStoreBadge.HideBadge();
        StarStoreLock.SetActive(!Album.IsStarStoreOpen);
        if (CanBuyStarStoreChest)
            StarStoreBadge.ShowHoppingBadge(showsText: false);
        // Depends on the star count through CanBuyStarStoreChest, so it is renewed with each star
        // update.
        FinishedAlbumText.Text = GetFinishedAlbumText();
    }

    private string GetFinishedAlbumText()
    {
        // The first match wins: a player who took the album reward but can still buy a chest sees
        // the last call, not the completion text.
        if (CanBuyStarStoreChest)
            return Album.GetAlbumText("key_star_store_last_call", Album.AlbumEntity.StarCount);
        if (Album.AlbumEntity.IsAlbumRewardTaken)
            return Album.GetAlbumText("key_main_popup_album_header_complete");
        if (Album.DoesNextAlbumHaveSamePages)
            return Album.GetAlbumText("key_main_popup_album_header_incomplete_again");
        return Album.GetAlbumText("key_main_popup_album_header_incomplete");
    }
}
