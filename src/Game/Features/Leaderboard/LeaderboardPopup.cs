/*
 * Draws the saved leaderboard for the open tab and redraws it whenever the account controller
 * reports a change. Opening subscribes to that event, draws what is saved and, if that is out of
 * date, starts a loop that signs in until it succeeds. Until the leaderboards are loaded, a status
 * text takes the place of the tabs. A separate task waits for the account and may then offer the
 * popup for choosing a name.
 */
namespace RibbonRoom;

/// <summary>
/// The leaderboard in two tabs. While the player's own row is further down the list, a copy of it is pinned to the bottom.
/// </summary>
public sealed partial class LeaderboardPopup : BasePopup
{
    private const float SecondsBetweenLoadingRetries = 3;

    public SingleTemplateRecyclingList PlayerList = null!;
    public LeaderboardRow CurrentPlayerRow = null!;
    public Node TabsPanel = null!;
    public Node StatusPanel = null!;
    public Label LeaderboardStatusText = null!;
    public List<Label> WorldTabLabels = [];
    public List<Label> CountryTabLabels = [];
    public List<Node> SelectedTabImages = [];

    private bool _isCountryTabOpen,
        _hasLoadingFailed;

    private static BackendAccountController BackendAccount => GameRoot.Instance.BackendAccountController;

    private static LeaderboardEntity SavedLeaderboard => BackendAccount.LeaderboardEntity;

    private int CurrentPlayerRank => SavedLeaderboard.GetRank(_isCountryTabOpen);

    public override string GetNameForAnalytics() => "leaderboard_popup";

    public void OnWorldTabClicked() => SelectTab(false);

    public void OnCountryTabClicked() => SelectTab(true);

    protected override void OnStart()
    {
        base.OnStart();
        WorldTabLabels.ForEach(caption =>
            caption.Text = Localizer.GetText(BackendApiConfig.IsBackendConfigured ? "key_world" : "key_town")
        );
        CountryTabLabels.ForEach(caption =>
            caption.Text = Localizer.GetText(BackendApiConfig.IsBackendConfigured ? "key_mycountry" : "key_mystreet")
        );
        // The subscription comes before loading starts, so that no change raised by the loading is
        // missed.
        BackendAccount.AccountOrLeaderboardsChanged += OnLeaderboardUpdated;
        UpdatePlayerList(scrollToTop: true);
        if (!BackendAccount.AreLeaderboardsUpToDate)
            RetryUntilLoaded().FireAndForget();
        OpenChangeNamePopupIfNameNeverChanged().FireAndForget();
    }

    protected override void OnDestroy()
    {
        // The game root may already be gone when the popup is destroyed, and then there is nothing
        // to unsubscribe from.
        if (GameRoot.Instance is { } gameRoot)
            gameRoot.BackendAccountController.AccountOrLeaderboardsChanged -= OnLeaderboardUpdated;
        base.OnDestroy();
    }

    /// <summary>
    /// Ranks count from 1 and row indexes from 0, hence the minus 1. A player of rank 12 has row
    /// 11, so the copy is shown while the last visible index is 11 or less and hidden from 12 on. A
    /// rank of 0 or less shows no copy.
    /// </summary>
    protected override void UpdateEveryFrame() =>
        CurrentPlayerRow.Node.SetActive(
            TabsPanel.Active && CurrentPlayerRank > 0 && CurrentPlayerRank - 1 >= PlayerList.GetLastVisibleRowIndex()
        );

    private void SelectTab(bool isCountryTab)
    {
        SoundEffects.PlaySoundOfButtonPress();
        _isCountryTabOpen = isCountryTab;
        UpdatePlayerList(scrollToTop: true);
    }

    private void OnLeaderboardUpdated() => UpdatePlayerList(scrollToTop: false);

    /// <summary>
    /// The tabs and the status are updated before the early return, because the status text is
    /// needed just when there is no list to draw.
    /// </summary>
    private void UpdatePlayerList(bool scrollToTop)
    {
        var players = _isCountryTabOpen ? SavedLeaderboard.country_leaderboard_items : SavedLeaderboard.leaderboard_items;
        UpdateTabsAndStatus();
        if (!SavedLeaderboard.AreLeaderboardsLoaded)
            return;

        // The position is read before Initialize replaces the rows and is put back afterwards, so
        // that an update from the server does not move the list under the player's finger.
        var scrollPosition = PlayerList.GetNormalizedScrollPosition();
        PlayerList.Initialize(LeaderboardRowModel.CreateRows(SavedLeaderboard, players!));
        if (!scrollToTop)
            PlayerList.SetNormalizedScrollPosition(scrollPosition);

        CurrentPlayerRow.ShowCurrentPlayer(CurrentPlayerRank, SavedLeaderboard.display_name, CurrentGame.PlayerLevel);
    }

    private void UpdateTabsAndStatus()
    {
        TabsPanel.SetActive(SavedLeaderboard.AreLeaderboardsLoaded);
        StatusPanel.SetActive(!SavedLeaderboard.AreLeaderboardsLoaded);
        LeaderboardStatusText.Text = Localizer.GetText(GetStatusTextKey());
        var openTabIndex = _isCountryTabOpen ? 1 : 0;
        foreach (var (index, image) in SelectedTabImages.Index())
            image.SetActive(index == openTabIndex);
    }

    /// <summary>
    /// The order is the priority: a deleted account hides the connection state, and a missing
    /// connection hides an earlier failure.
    /// </summary>
    private string GetStatusTextKey()
    {
        if (BackendClient.IsAccountDeleted)
            return "key_town_movedout";
        if (!BackendClient.IsConnected)
            return "key_no_internet";
        return _hasLoadingFailed ? "key_checkyourinternet" : "key_loading";
    }

    /// <summary>
    /// Tries at once, then again after each failure, but only when the delay has passed and there
    /// is a connection. The failure flag stays set during later attempts, so the text does not
    /// switch back to loading. On success the loop just ends and leaves the redraw to the change
    /// event.
    /// </summary>
    private async Task RetryUntilLoaded()
    {
        var isLoaded = await BackendAccount.SignInAndRefreshLeaderboards();
        while (!isLoaded)
        {
            _hasLoadingFailed = true;
            OnLeaderboardUpdated();
            await Async.Delay(SecondsBetweenLoadingRetries, DestroyToken);
            await Async.WaitUntil(() => BackendClient.IsConnected, DestroyToken);
            isLoaded = await BackendAccount.SignInAndRefreshLeaderboards();
        }
    }

    /// <summary>Opens the popup for choosing a name if the player has not chosen one yet.</summary>
    private async Task OpenChangeNamePopupIfNameNeverChanged()
    {
        // The name is checked only after this wait, because signing in can change the saved
        // account in the meantime.
        await Async.WaitUntil(() => !IsOpening && BackendAccount.HasUsableToken, DestroyToken);
        if (BackendAccount.CanAskForPlayerName && !SavedLeaderboard.is_display_name_changed)
            PopupManager.Open<ChangeNamePopup>(popup => popup.Initialize(BackendAccount), isAutomatic: true);
    }
}
