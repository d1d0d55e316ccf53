/*
 * Sets up the day's popup from a day handler and keeps it current while it is open. Initialize
 * stores the handler, records the showing, fills the title, the bars and the rows in that order,
 * and then starts the entrance of the rows without waiting for it. Day has no value before that
 * call, and the methods here read it unchecked. Closing is refused while a claim is running, and
 * queued rewards fly only once the popup is closed.
 */
namespace RibbonRoom;

/// <summary>The popup of the day's challenge, with its tasks, its big reward and the rewards of the week.</summary>
public sealed partial class DailyChallengeDayPopup
    : BasePopup,
        IPopupWithTutorial,
        IEventReceiver<DebugEvents.DailyChallengeTaskIdsShownOrHidden>
{
    /// <summary>
    /// With five visible rows, the last one starts 4 × 0.07 = 0.28 seconds after the first.
    /// </summary>
    private const float SecondsBetweenTaskRowEntrances = 0.07f;

    public DailyChallengeThemedViewParts Theme = null!;
    public FeatureCountdownView Countdown = null!;
    public Label InformationText = null!;
    public Button InfoButton = null!;
    public List<RewardView> BigRewardViews = [];
    public Button BigRewardClaimButton = null!;
    public Node BigRewardCheckMark = null!;
    public ProgressBar DailyProgressBar = null!;
    public Layout TaskList = null!;
    public DailyChallengeWeekRewardsBar WeekRewardsBar = null!;

    private readonly List<DailyChallengeTaskRow> _taskRows = [];
    private Tween? _bigRewardClaimButtonAnimation;
    /// <summary>
    /// Kept from the opening on, because a claim can unlock the extra tasks and a name built later
    /// would then end differently.
    /// </summary>
    private string _nameForAnalytics = "";

    public DailyChallengeDayHandler Day { get; private set; } = null!;

    public override string GetNameForAnalytics() => _nameForAnalytics;

    public void Initialize(DailyChallengeDayHandler day)
    {
        Day = day;
        MarkPopupShown();
        _nameForAnalytics = CreatePopupNameForAnalytics();
        PopupDetailForAnalytics = $"{DateUtils.GetUtcNow():yyyyMMdd}";
        day.Content.ApplyTheme(Theme);
        InitializeTitleAndButtons();
        ShowRewardsAndProgress();
        AddTaskRows();
        UpdateEveryFrame();
        // Not awaited, because the entrance itself waits for the popup's opening animation.
        AnimateTaskRowsEntrance().FireAndForget();
        day.StartWeekTutorialIfDue();
    }

    private void InitializeTitleAndButtons()
    {
        TitleText!.Text = Localizer.Instance.GetLocalizedStringFromDailyChallengeTable(Day.ID, "key_daily_challenge_main_popup_title");
        InfoButton.Clicked += () => PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.Initialize(Day));
        BigRewardClaimButton.Clicked += () => ClaimBigReward().FireAndForget();
    }

    private void ShowRewardsAndProgress()
    {
        WeekRewardsBar.Initialize(Day);
        ShowBigRewardContents();
        // The bar counts claimed rewards, not finished tasks: with five tasks, two claimed and one
        // ready to claim, it stands at 2 of 5.
        DailyProgressBar.Initialize(Day.DayConfig.TaskConfigList.Count, Day.ClaimedOrdinaryTaskRewardCount);
        UpdateBigReward();
    }

    private void MarkPopupShown()
    {
        // Later openings of the same day stop here, so they cause no further save.
        if (Day.SavedDay.IsPopupShown)
            return;
        Day.SavedDay.IsPopupShown = true;
        Day.SavedDay.IsPopupRequestSend = true;
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Returns the name for reports, with the state of the challenge when the popup was opened.</summary>
    private string CreatePopupNameForAnalytics()
    {
        var phase = Day.IsActive && !Day.WasCompletedBeforeGameStart ? "main" : "finished";
        var extraTasks = Day.AreExtraTasksUnlocked ? "golden" : "nogolden";
        return $"daily_challenge_{phase}_{Day.Content.CodeName}_{extraTasks}";
    }

    /// <summary>
    /// The rows read the debug option only when they are initialized, so rows that are already on
    /// screen need this event to follow a change.
    /// </summary>
    public void OnEvent(DebugEvents.DailyChallengeTaskIdsShownOrHidden e) =>
        _taskRows.ForEach(row => row.TaskIdText.Node.SetActive(e.AreTaskIdsShown));

    /// <summary>
    /// Handler type and step must both match. A week step that comes with the day handler finds no
    /// node.
    /// </summary>
    public Node? FindNodeForTutorialStep(IFeatureWithTutorial feature, TutorialStepId step) =>
        (feature, step) switch
        {
            (DailyChallengeDayHandler, TutorialStepId.ChallengeTasks) => TaskList.Node,
            (DailyChallengeDayHandler, TutorialStepId.ChallengeInfoButton) => InfoButton.Node,
            (DailyChallengeWeekHandler, TutorialStepId.WeekPrizes) => WeekRewardsBar.Node,
            (DailyChallengeWeekHandler, TutorialStepId.WeekInfoButton) => WeekRewardsBar.InfoButton.Node,
            _ => null,
        };

    /// <summary>The claimed rewards fly after the popup has closed, because it covers the counters.</summary>
    public override void OnCloseClicked()
    {
        // The click is dropped, not remembered, so the player has to close again after the claim.
        if (_isClaimingReward)
            return;
        Close();
        if (_hasClaimedReward)
            GrantedRewards.FlyQueuedRewards();
    }

    /// <summary>
    /// Once all rewards are claimed, zero is passed however much time the day has left.
    /// </summary>
    protected override void UpdateEveryFrame() => Countdown.ShowCountdownOrFinishedText(Day.AreAllRewardsClaimed ? 0 : Day.MsUntilEnd);
}
