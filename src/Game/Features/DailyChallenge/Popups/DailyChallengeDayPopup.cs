using State = RibbonRoom.DailyChallengeTaskState;

namespace RibbonRoom;

/// <summary>The day's party: its tasks, the big reward for all of them, and the week's prizes.</summary>
public sealed partial class DailyChallengeDayPopup : BasePopup, ITutorialPopup, IEventReceiver<DebugEvent.ShowDailyChallengeDayTaskID>
{
    private const float EntranceStagger = 0.07f;

    public DailyChallengeTheme Look = null!;
    public CountdownBackgroundController Countdown = null!;
    public Label InformationText = null!;
    public Button InfoButton = null!;
    public List<BaseRewardImage> BigRewardItems = [];
    public Button BigRewardClaimButton = null!;
    public Node BigRewardTick = null!;
    public ProgressBar DailyProgressBar = null!;
    public Layout TaskList = null!;
    public DailyChallengeWeekTrack WeekTrack = null!;

    private readonly List<DailyChallengeTaskItem> _rows = [];
    private Tween? _beckoning;
    private string _name = "";

    public DailyChallengeDayHandler Day { get; private set; } = null!;

    public override string GetName() => _name;

    public void Initialize(DailyChallengeDayHandler day)
    {
        Day = day;
        if (!Day.Entity.IsPopupShown)
        {
            Day.Entity.IsPopupShown = Day.Entity.IsPopupRequestSend = true;
            EventBusRaiser.SaveBoard();
        }
        // Reports know it by what it was when it opened.
        _name =
            $"daily_challenge_{(day.IsActive && !day.WasFinished ? "main" : "finished")}_{day.Concept.CodeName}_{(day.IsExtraTasksOpened ? "golden" : "nogolden")}";
        Detail = $"{DateUtils.ReturnCurrentDate():yyyyMMdd}";
        Day.Concept.Dress(Look);
        TitleText!.Text = Localizer.Instance.GetLocalizedFromDailyChallengeTable(day.ID, "key_daily_challenge_main_popup_title");
        InfoButton.Clicked += () => PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.Initialize(day));
        BigRewardClaimButton.Clicked += () => ClaimBigReward().Forget();
        WeekTrack.Initialize(day);
        var bigReward = day.Config.BigReward.Read(day.Concept.SpecialChestSprites);
        if (bigReward.Count > BigRewardItems.Count)
            bigReward = [RewardEntry.Chest(0, bigReward)];
        foreach (var (index, picture) in BigRewardItems.Index())
        {
            picture.Node.SetActive(index < bigReward.Count);
            picture.Show(bigReward.ElementAtOrDefault(index), tellsMore: true);
        }
        DailyProgressBar.Initialize(day.Config.TaskConfigList.Count, day.CompletedTaskCount);
        ShowBigReward();
        foreach (var task in day.Config.GetAllTasks())
            AddRow(task);
        Arrange();
        UpdateTick();
        Enter().Forget();
        day.TeachWeek();
    }

    public void OnEvent(DebugEvent.ShowDailyChallengeDayTaskID e) => _rows.ForEach(row => row.DebugText.Node.SetActive(e.IsActive));

    public Node? GetTutorialTarget(ITutorialHandler feature, TutorialIndex step) =>
        (feature, step) switch
        {
            (DailyChallengeDayHandler, TutorialIndex.ChallengeTasks) => TaskList.Node,
            (DailyChallengeDayHandler, TutorialIndex.ChallengeInfoButton) => InfoButton.Node,
            (DailyChallengeWeekHandler, TutorialIndex.WeekPrizes) => WeekTrack.Node,
            (DailyChallengeWeekHandler, TutorialIndex.WeekInfoButton) => WeekTrack.InfoButton.Node,
            _ => null,
        };

    /// <summary>What was won flies only now, and over the screen it belongs to.</summary>
    public override void ClosePopupClick()
    {
        if (_isClaiming)
            return;
        Close();
        if (_hasClaimed)
            GrantedRewards.FlyKept();
    }

    protected override void UpdateTick() => Countdown.Show(Day.IsAllRewardsClaimed ? 0 : Day.RemainingTimeToEnd);

    private void AddRow(DailyChallengeTaskConfig task)
    {
        var row = Views.Create<DailyChallengeTaskItem>(nameof(DailyChallengeTaskItem), TaskList.Node);
        row.Initialize(Day, task);
        row.ClaimButton.Clicked += () => Claim(row).Forget();
        _rows.Add(row);
    }

    /// <summary>Ready tasks, open ones, one lock for all golden ones, then what is done. What is done now comes last.</summary>
    private void Arrange()
    {
        _rows.Sort((one, other) => PlaceOf(one).CompareTo(PlaceOf(other)));
        var firstLock = _rows.Find(row => row.Shown == State.Locked);
        foreach (var (place, row) in _rows.Index())
        {
            row.Node.SiblingIndex = place;
            row.Node.SetActive(row.Shown != State.Locked || row == firstLock);
        }
        TaskList.Apply();
    }

    private (State, int, int) PlaceOf(DailyChallengeTaskItem row) => (row.Shown, _claimed.IndexOf(row), row.Config.TaskID);

    private async Task Enter()
    {
        var shown = _rows.FindAll(row => row.Node.Active);
        shown.ForEach(row => row.Body.SetScale(0));
        await WaitUntilOpeningAnimationFinished();
        foreach (var row in shown)
        {
            _ = AnimationLoop.Named("PopIn").StartAnim(row.Body);
            await Async.Delay(EntranceStagger, Life);
        }
        await Async.Delay(0.3f, Life);
        await Task.WhenAll(_rows.ConvertAll(row => row.OnPopupOpenAnimationsComplete()));
        if (_isClaiming)
            return;
        Rearrange();
        // The game was closed before they sprang open.
        using var hold = ScreenInput.Hold(this);
        await OpenExtraTasks();
    }

    private void ShowBigReward()
    {
        if (Day.IsDayWon)
            DailyProgressBar.ProgressTextRatio!.Text = Localizer.Text("key_completed");
        else
            DailyProgressBar.SetText();
        InformationText.Text = Localizer.Instance.GetLocalizedFromDailyChallengeTable(
            Day.ID,
            Day.IsAllTasksCompleted ? "key_daily_challenge_main_information_complete" : "key_daily_challenge_main_information_default"
        );
        BigRewardTick.SetActive(Day.IsDayWon);
        DailyProgressBar.Node.SetActive(!Day.IsBigRewardClaimable);
        if (Day.IsBigRewardClaimable == BigRewardClaimButton.Node.Active)
            return;
        BigRewardClaimButton.Node.SetActive(Day.IsBigRewardClaimable);
        _beckoning?.Kill();
        if (Day.IsBigRewardClaimable)
            _beckoning = AnimationLoop
                .Named("PopIn")
                .StartAnim(BigRewardClaimButton.Node)
                .OnComplete(() => _beckoning = AnimationLoop.Named("Pulse").StartAnim(BigRewardClaimButton.Node));
    }
}
