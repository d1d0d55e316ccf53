namespace RibbonRoom;

/// <summary>The pages of the special task's popup. Each tap shows the next page.</summary>
public enum SpecialTaskPopupPage
{
    RewardInfo,
    Story,
    Accepted,
    Eject,
    BoxArrives,
    BoxOpens,
    RewardsFly,
}

public sealed partial class SpecialTaskPopup : BasePopup
{
    private BoardController _board = null!;
    private SpecialTaskData _specialTask = null!;
    private SpecialTaskPopupPage _shownPage;
    private CustomerTask? _acceptedTask;
    private GrantedRewards _grantedRewards = new();
    private IDisposable? _autoSpawnerBlock;

    private static TaskStripController TaskStrip => CurrentGame.TaskStrip!;

    private static RewardFlights RewardFlights => CurrentGame.RewardFlights;

    /// <summary>
    /// True from the page on which the chest of the completed task arrives. The chest may contain unlimited energy, whose time should only
    /// start when the player has seen the chest.
    /// </summary>
    public override bool CanContainUnlimitedEnergyReward => _shownPage >= SpecialTaskPopupPage.BoxArrives;

    /// <summary>Closes the popup on the pages up to the story, and shows the next page on all later ones.</summary>
    public override Action EscapeOrOutsideClickAction => _shownPage <= SpecialTaskPopupPage.Story ? OnCloseClicked : ShowNextPage;

    /// <param name="page">The first page to show.</param>
    /// <param name="grantedRewards">The rewards that the chest of the completed task shows.</param>
    public static void Open(SpecialTaskData specialTask, SpecialTaskPopupPage page, GrantedRewards? grantedRewards = null) =>
        PopupManager.Open<SpecialTaskPopup>(popup => popup.Initialize(specialTask, page, grantedRewards));

    public void Initialize(SpecialTaskData specialTask, SpecialTaskPopupPage page, GrantedRewards? grantedRewards)
    {
        _board = CurrentGame.ShownBoard!;
        _specialTask = specialTask;
        _grantedRewards = grantedRewards ?? new();
        ShowPage(page);
    }

    public override string GetNameForAnalytics() =>
        _shownPage switch
        {
            SpecialTaskPopupPage.RewardInfo => "special_task_reward_info",
            >= SpecialTaskPopupPage.BoxArrives => "special_task_completed",
            _ => "special_task_accepted",
        };

    public override void OnCloseClicked() => Close(withoutSound: true);

    public override void OnPopupClosed() => _autoSpawnerBlock?.Dispose();

    public void ShowNextPage()
    {
        if (_shownPage == SpecialTaskPopupPage.RewardInfo)
        {
            OnCloseClicked();
            return;
        }
        bool isLastPage = _shownPage is SpecialTaskPopupPage.Eject or SpecialTaskPopupPage.RewardsFly;
        // Ignores taps for a moment while the rewards are shown.
        bool mustRewardsStayVisible = _shownPage == SpecialTaskPopupPage.BoxOpens && !RewardFlights.WereRewardsDisplayedLongEnough;
        if (!isLastPage && !mustRewardsStayVisible)
            ShowPage(_shownPage + 1);
    }

    private static async Task BlockInputDuringAnimation(Task animation)
    {
        using var inputBlock = InputBlocker.Block();
        await animation;
    }

    private void ShowPage(SpecialTaskPopupPage page)
    {
        _shownPage = page;
        switch (page)
        {
            case SpecialTaskPopupPage.RewardInfo:
                ShowRewardInfo();
                break;
            case SpecialTaskPopupPage.Story:
                ShowStory();
                break;
            case SpecialTaskPopupPage.Accepted:
                ShowTaskAcceptedPage();
                AcceptTask();
                break;
            case SpecialTaskPopupPage.Eject:
                RunOrClose(BlockInputDuringAnimation(MoveCustomerToNewCard()));
                break;
            case SpecialTaskPopupPage.BoxArrives:
                TaskCompletedPanel.Node.SetActive(true);
                EventBus<SpecialTaskEvents.SpecialTaskAnimationStartedOrEnded>.Raise(new(IsPlaying: true));
                EventRaiser.RequestPlayerDataSave();
                break;
            case SpecialTaskPopupPage.BoxOpens:
                RunOrClose(BlockInputDuringAnimation(OpenRewardBox()));
                break;
            case SpecialTaskPopupPage.RewardsFly:
                StartRewardFlights();
                break;
        }
    }
}
