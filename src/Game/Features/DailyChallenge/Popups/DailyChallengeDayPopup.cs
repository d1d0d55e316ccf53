using State = RibbonRoom.DailyChallengeTaskState;

namespace RibbonRoom;

/// <summary>The day's party: its tasks, the big reward for all of them, and the week's prizes.</summary>
public sealed partial class DailyChallengeDayPopup : BasePopup, ITutorialPopup, IEventReceiver<DebugEvents.ShowDailyChallengeDayTaskID>
{
    private const float RowEntranceDelaySeconds = 0.07f;

    public DailyChallengeTheme Theme = null!;
    public FeatureCountdownView Countdown = null!;
    public Label InformationText = null!;
    public Button InfoButton = null!;
    public List<RewardView> BigRewardImages = [];
    public Button BigRewardClaimButton = null!;
    public Node BigRewardCheckMark = null!;
    public ProgressBar DailyProgressBar = null!;
    public Layout TaskList = null!;
    public DailyChallengeWeekTrack WeekTrack = null!;

    private readonly List<DailyChallengeTaskRow> _taskRows = [];
    private Tween? _claimButtonAnimation;
    private string _reportName = "";

    public DailyChallengeDayHandler Day { get; private set; } = null!;

    public override string GetReportedName() => _reportName;

    public void Initialize(DailyChallengeDayHandler day)
    {
        Day = day;
        if (!Day.Entity.IsPopupShown)
        {
            Day.Entity.IsPopupShown = Day.Entity.IsPopupRequestSend = true;
            EventBusRaiser.SaveBoard();
        }
        // Reports know it by what it was when it opened.
        _reportName =
            $"daily_challenge_{(day.IsActive && !day.WasCompletedBeforeLaunch ? "main" : "finished")}_{day.Concept.CodeName}_{(day.AreExtraTasksUnlocked ? "golden" : "nogolden")}";
        ReportDetail = $"{DateUtils.GetUtcNow():yyyyMMdd}";
        Day.Concept.ApplyTheme(Theme);
        TitleText!.Text = Localizer.Instance.GetLocalizedFromDailyChallengeTable(day.ID, "key_daily_challenge_main_popup_title");
        InfoButton.Clicked += () => PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.Initialize(day));
        BigRewardClaimButton.Clicked += () => ClaimBigReward().FireAndForget();
        WeekTrack.Initialize(day);
        var bigReward = day.Config.BigReward.GetEntriesWithChestPictures(day.Concept.SpecialChestSprites);
        if (bigReward.Count > BigRewardImages.Count)
            bigReward = [RewardEntry.CreateChest(0, bigReward)];
        foreach (var (index, picture) in BigRewardImages.Index())
        {
            picture.Node.SetActive(index < bigReward.Count);
            picture.ShowReward(bigReward.ElementAtOrDefault(index), opensTooltip: true);
        }
        DailyProgressBar.Initialize(day.Config.TaskConfigList.Count, day.CompletedTaskCount);
        UpdateBigReward();
        foreach (var task in day.Config.GetAllTasks())
            AddRow(task);
        SortRows();
        UpdateTick();
        PlayEntrance().FireAndForget();
        day.StartWeekTutorialIfDue();
    }

    public void OnEvent(DebugEvents.ShowDailyChallengeDayTaskID e) => _taskRows.ForEach(row => row.DebugText.Node.SetActive(e.IsActive));

    public Node? GetTutorialTarget(ITutorialHandler feature, TutorialStepId step) =>
        (feature, step) switch
        {
            (DailyChallengeDayHandler, TutorialStepId.ChallengeTasks) => TaskList.Node,
            (DailyChallengeDayHandler, TutorialStepId.ChallengeInfoButton) => InfoButton.Node,
            (DailyChallengeWeekHandler, TutorialStepId.WeekPrizes) => WeekTrack.Node,
            (DailyChallengeWeekHandler, TutorialStepId.WeekInfoButton) => WeekTrack.InfoButton.Node,
            _ => null,
        };

    /// <summary>What was won flies only now, and over the screen it belongs to.</summary>
    public override void OnCloseClicked()
    {
        if (_isClaiming)
            return;
        Close();
        if (_hasClaimed)
            GrantedRewards.FlyQueuedRewards();
    }

    protected override void UpdateTick() => Countdown.ShowRemainingTimeOrFinished(Day.AreAllRewardsClaimed ? 0 : Day.RemainingMs);

    private void AddRow(DailyChallengeTaskConfig task)
    {
        var row = Views.Create<DailyChallengeTaskRow>(nameof(DailyChallengeTaskRow), TaskList.Node);
        row.Initialize(Day, task);
        row.ClaimButton.Clicked += () => ClaimTask(row).FireAndForget();
        _taskRows.Add(row);
    }

    /// <summary>Ready tasks, open ones, one lock for all golden ones, then what is done. What is done now comes last.</summary>
    private void SortRows()
    {
        _taskRows.Sort((one, other) => GetSortKey(one).CompareTo(GetSortKey(other)));
        var firstLock = _taskRows.Find(row => row.ShownState == State.Locked);
        foreach (var (place, row) in _taskRows.Index())
        {
            row.Node.SiblingIndex = place;
            row.Node.SetActive(row.ShownState != State.Locked || row == firstLock);
        }
        TaskList.PlaceChildren();
    }

    private (State, int, int) GetSortKey(DailyChallengeTaskRow row) => (row.ShownState, _claimedRows.IndexOf(row), row.Config.TaskID);

    private async Task PlayEntrance()
    {
        var shown = _taskRows.FindAll(row => row.Node.Active);
        shown.ForEach(row => row.RowBody.SetScale(0));
        await WaitUntilOpeningAnimationFinished();
        foreach (var row in shown)
        {
            _ = AnimationLoop.Named("PopIn").StartAnimation(row.RowBody);
            await Async.Delay(RowEntranceDelaySeconds, DestroyToken);
        }
        await Async.Delay(0.3f, DestroyToken);
        await Task.WhenAll(_taskRows.ConvertAll(row => row.AnimateNewProgress()));
        if (_isClaiming)
            return;
        AnimateRowSorting();
        // The game was closed before they sprang open.
        using var hold = ScreenInput.Block(this);
        await UnlockExtraTasks();
    }

    private void UpdateBigReward()
    {
        if (Day.IsDayCompleted)
            DailyProgressBar.ProgressTextRatio!.Text = Localizer.GetText("key_completed");
        else
            DailyProgressBar.SetText();
        InformationText.Text = Localizer.Instance.GetLocalizedFromDailyChallengeTable(
            Day.ID,
            Day.AreAllTasksCompleted ? "key_daily_challenge_main_information_complete" : "key_daily_challenge_main_information_default"
        );
        BigRewardCheckMark.SetActive(Day.IsDayCompleted);
        DailyProgressBar.Node.SetActive(!Day.IsBigRewardClaimable);
        if (Day.IsBigRewardClaimable == BigRewardClaimButton.Node.Active)
            return;
        BigRewardClaimButton.Node.SetActive(Day.IsBigRewardClaimable);
        _claimButtonAnimation?.Kill();
        if (Day.IsBigRewardClaimable)
            _claimButtonAnimation = AnimationLoop
                .Named("PopIn")
                .StartAnimation(BigRewardClaimButton.Node)
                .OnComplete(() => _claimButtonAnimation = AnimationLoop.Named("Pulse").StartAnimation(BigRewardClaimButton.Node));
    }
}
