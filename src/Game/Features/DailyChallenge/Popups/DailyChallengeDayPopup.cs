using State = RibbonRoom.DailyChallengeTaskState;

namespace RibbonRoom;

/// <summary>The popup of the day's challenge, with its tasks, its big reward and the rewards of the week.</summary>
public sealed partial class DailyChallengeDayPopup : BasePopup, IPopupWithTutorial, IEventReceiver<DebugEvents.DailyChallengeTaskIdsToggled>
{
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
    private string _reportedName = "";

    public DailyChallengeDayHandler Day { get; private set; } = null!;

    public override string GetReportedName() => _reportedName;

    public void Initialize(DailyChallengeDayHandler day)
    {
        Day = day;
        MarkPopupShown();
        _reportedName = CreatePopupNameForReports();
        DetailInPopupReports = $"{DateUtils.GetUtcNow():yyyyMMdd}";
        day.Content.ApplyTheme(Theme);
        InitializeTitleAndButtons();
        ShowRewardsAndProgress();
        AddTaskRows();
        UpdateEveryFrame();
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
        DailyProgressBar.Initialize(Day.DayConfig.TaskConfigList.Count, Day.ClaimedOrdinaryTaskRewardCount);
        UpdateBigReward();
    }

    private void AddTaskRows()
    {
        foreach (var task in Day.DayConfig.GetAllTasks())
            AddTaskRow(task);
        SortTaskRowsAndUpdateVisibility();
    }

    private void MarkPopupShown()
    {
        if (Day.SavedDay.IsPopupShown)
            return;
        Day.SavedDay.IsPopupShown = true;
        Day.SavedDay.IsPopupRequestSend = true;
        EventBusRaiser.SavePlayerData();
    }

    /// <summary>Returns the name for reports, with the state of the challenge when the popup was opened.</summary>
    private string CreatePopupNameForReports()
    {
        var phase = Day.IsActive && !Day.WasCompletedBeforeGameStart ? "main" : "finished";
        var extraTasks = Day.AreExtraTasksUnlocked ? "golden" : "nogolden";
        return $"daily_challenge_{phase}_{Day.Content.CodeName}_{extraTasks}";
    }

    public void OnEvent(DebugEvents.DailyChallengeTaskIdsToggled e) =>
        _taskRows.ForEach(row => row.TaskIdText.Node.SetActive(e.AreTaskIdsShown));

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
        if (_isClaimingReward)
            return;
        Close();
        if (_hasClaimedReward)
            GrantedRewards.FlyQueuedRewards();
    }

    protected override void UpdateEveryFrame() => Countdown.ShowCountdownOrFinishedText(Day.AreAllRewardsClaimed ? 0 : Day.MsUntilEnd);

    private void ShowBigRewardContents()
    {
        var entries = Day.DayConfig.BigReward.GetRewardsWithChestPictures(Day.Content.SpecialChestSprites);
        if (entries.Count > BigRewardViews.Count)
            entries = [RewardEntry.CreateForChest(0, entries)];
        foreach (var (index, view) in BigRewardViews.Index())
        {
            view.Node.SetActive(index < entries.Count);
            view.ShowReward(entries.ElementAtOrDefault(index), opensTooltip: true);
        }
    }

    private void AddTaskRow(DailyChallengeTaskConfig task)
    {
        var row = ViewFactory.Create<DailyChallengeTaskRow>(nameof(DailyChallengeTaskRow), TaskList.Node);
        row.Initialize(Day, task);
        row.ClaimButton.Clicked += () => ClaimTaskReward(row).FireAndForget();
        _taskRows.Add(row);
    }

    /// <summary>Sorts the rows: tasks that are ready to claim, open tasks, one lock for all extra tasks, and claimed tasks.</summary>
    private void SortTaskRowsAndUpdateVisibility()
    {
        _taskRows.Sort((one, other) => GetTaskSortKey(one).CompareTo(GetTaskSortKey(other)));
        var firstLockedRow = _taskRows.Find(row => row.ShownTaskState == State.Locked);
        foreach (var (index, row) in _taskRows.Index())
        {
            row.Node.SiblingIndex = index;
            row.Node.SetActive(row.ShownTaskState != State.Locked || row == firstLockedRow);
        }
        TaskList.PlaceChildren();
    }

    private (State, int, int) GetTaskSortKey(DailyChallengeTaskRow row) =>
        (row.ShownTaskState, _claimedRowsInListOrder.IndexOf(row), row.Config.TaskID);

    private async Task AnimateTaskRowsEntrance()
    {
        await ShowRowsOneByOne();
        await Async.Delay(0.3f, DestroyToken);
        await Task.WhenAll(_taskRows.ConvertAll(row => row.AnimateNewProgress()));
        if (_isClaimingReward)
            return;
        AnimateRowSortingAndUpdateVisibility();
        // If the game was closed before the extra tasks were shown as unlocked, the popup shows this now.
        using var hold = InputBlocker.Block(this);
        await ShowUnlockedExtraTasks();
    }

    private async Task ShowRowsOneByOne()
    {
        var visibleRows = _taskRows.FindAll(row => row.Node.Active);
        visibleRows.ForEach(row => row.AnimatedRowContent.SetScale(0));
        await WaitUntilOpeningAnimationFinished();
        foreach (var row in visibleRows)
        {
            _ = AnimationPreset.GetByName("PopIn").StartAnimation(row.AnimatedRowContent);
            await Async.Delay(SecondsBetweenTaskRowEntrances, DestroyToken);
        }
    }

    private void UpdateBigReward()
    {
        if (Day.IsDayCompleted)
            DailyProgressBar.ProgressText!.Text = Localizer.GetText("key_completed");
        else
            DailyProgressBar.UpdateProgressText();
        InformationText.Text = Localizer.Instance.GetLocalizedStringFromDailyChallengeTable(
            Day.ID,
            Day.AreAllTaskRewardsClaimed ? "key_daily_challenge_main_information_complete" : "key_daily_challenge_main_information_default"
        );
        BigRewardCheckMark.SetActive(Day.IsDayCompleted);
        DailyProgressBar.Node.SetActive(!Day.IsBigRewardClaimable);
        UpdateBigRewardClaimButton();
    }

    private void UpdateBigRewardClaimButton()
    {
        var button = BigRewardClaimButton.Node;
        if (Day.IsBigRewardClaimable == button.Active)
            return;
        button.SetActive(Day.IsBigRewardClaimable);
        _bigRewardClaimButtonAnimation?.Kill();
        if (Day.IsBigRewardClaimable)
            _bigRewardClaimButtonAnimation = AnimationPreset.GetByName("PopIn").StartAnimation(button).OnComplete(StartPulse);

        void StartPulse() => _bigRewardClaimButtonAnimation = AnimationPreset.GetByName("Pulse").StartAnimation(button);
    }
}
