namespace RibbonRoom;

/// <summary>
/// The leaderboard in two tabs. While the player's own row is further down the list, a copy of it is pinned to the bottom.
/// </summary>
public sealed partial class LeaderboardPopup : BasePopup
{
    private const float SecondsBetweenRetries = 3;

    public SingleRecyclingController PlayerList = null!;
    public LeaderboardRow OwnRow = null!;
    public Node TabsPanel = null!;
    public Node StatusPanel = null!;
    public Label LeaderboardStatusText = null!;
    public List<Label> WorldTabLabels = [];
    public List<Label> CountryTabLabels = [];
    public List<Node> SelectedTabImages = [];

    private bool _isCountryTabOpen,
        _hasLoadingFailed;

    private static LeaderboardController Leaderboard => MasterController.Instance.LeaderboardController;

    private static LeaderboardEntity LeaderboardData => Leaderboard.LeaderboardEntity;

    private int OwnRank => LeaderboardData.GetRank(_isCountryTabOpen);

    public override string GetReportedName() => "leaderboard_popup";

    public void OnWorldTabClicked() => SelectTab(false);

    public void OnCountryTabClicked() => SelectTab(true);

    protected override void OnStart()
    {
        base.OnStart();
        WorldTabLabels.ForEach(caption => caption.Text = Localizer.GetText(ApiConfig.IsBackendConfigured ? "key_world" : "key_town"));
        CountryTabLabels.ForEach(caption =>
            caption.Text = Localizer.GetText(ApiConfig.IsBackendConfigured ? "key_mycountry" : "key_mystreet")
        );
        Leaderboard.DataUpdated += OnLeaderboardUpdated;
        UpdatePlayerList(scrollToTop: true);
        if (!Leaderboard.AreLeaderboardsUpToDate)
            RetryUntilLoaded().FireAndForget();
        OpenChangeNamePopupIfNeeded().FireAndForget();
    }

    protected override void OnDestroy()
    {
        if (MasterController.Instance is { } master)
            master.LeaderboardController.DataUpdated -= OnLeaderboardUpdated;
        base.OnDestroy();
    }

    protected override void UpdateEveryFrame() =>
        OwnRow.Node.SetActive(TabsPanel.Active && OwnRank > 0 && OwnRank - 1 >= PlayerList.GetLastVisibleRow());

    private void SelectTab(bool isCountry)
    {
        SoundEffects.PlayButtonPress();
        _isCountryTabOpen = isCountry;
        UpdatePlayerList(scrollToTop: true);
    }

    private void OnLeaderboardUpdated() => UpdatePlayerList(scrollToTop: false);

    private void UpdatePlayerList(bool scrollToTop)
    {
        var players = _isCountryTabOpen ? LeaderboardData.country_leaderboard_items : LeaderboardData.leaderboard_items;
        TabsPanel.SetActive(LeaderboardData.HasLeaderboards);
        StatusPanel.SetActive(!LeaderboardData.HasLeaderboards);
        LeaderboardStatusText.Text = Localizer.GetText(GetStatusTextKey());
        var openTabIndex = _isCountryTabOpen ? 1 : 0;
        foreach (var (index, image) in SelectedTabImages.Index())
            image.SetActive(index == openTabIndex);
        if (!LeaderboardData.HasLeaderboards)
            return;

        var position = PlayerList.GetNormalizedPosition();
        PlayerList.Initialize(LeaderboardRowModel.CreateRows(LeaderboardData, players!));
        if (!scrollToTop)
            PlayerList.SetNormalizedPosition(position);
        OwnRow.ShowOwnRow(OwnRank, LeaderboardData.display_name, CurrentGame.PlayerLevel);
    }

    private string GetStatusTextKey()
    {
        if (MasterApiController.IsAccountDeleted)
            return "key_town_movedout";
        if (!MasterApiController.IsConnected)
            return "key_no_internet";
        return _hasLoadingFailed ? "key_checkyourinternet" : "key_loading";
    }

    private async Task RetryUntilLoaded()
    {
        var isLoaded = await Leaderboard.Initialize();
        while (!isLoaded)
        {
            _hasLoadingFailed = true;
            OnLeaderboardUpdated();
            await Async.Delay(SecondsBetweenRetries, DestroyToken);
            await Async.WaitUntil(() => MasterApiController.IsConnected, DestroyToken);
            isLoaded = await Leaderboard.Initialize();
        }
    }

    /// <summary>
    /// Asks a player without a name for one. The leaderboard stays visible behind the popup, so that the player sees what the name is for.
    /// </summary>
    private async Task OpenChangeNamePopupIfNeeded()
    {
        await Async.WaitUntil(() => !IsOpening && Leaderboard.HasAuthToken, DestroyToken);
        if (Leaderboard.CanAskForName && !LeaderboardData.is_display_name_changed)
            PopupManager.Open<ChangeNamePopup>(popup => popup.Initialize(Leaderboard), isAutomatic: true);
    }
}
