using State = RibbonRoom.DailyChallengeTaskState;

namespace RibbonRoom;

/// <summary>A row of the day's list: one task, or the lock that stands for all golden ones.</summary>
public sealed class DailyChallengeTaskItem : Component
{
    /// <summary>All that is seen of the row. It trails behind when the row's place in the list changes.</summary>
    public Node Body = null!;
    public Picture Background = null!;
    public Picture TaskImage = null!;
    public Label DescriptionText = null!;
    public Label LockedText = null!;
    public ProgressBar TaskProgressBar = null!;
    public BaseRewardImage RewardImage = null!;
    public Node WeeklyPoints = null!;
    public Label WeeklyPointText = null!;

    /// <summary>The task's number, for testers.</summary>
    public Label DebugText = null!;
    public Button ClaimButton = null!;
    public Figure Lock = null!;
    public Node OpenView = null!,
        LockedView = null!,
        ClaimedView = null!;
    public Sprite DefaultSprite = null!,
        GoldenSprite = null!,
        ClaimedSprite = null!;

    private DailyChallengeDayHandler _day = null!;

    public DailyChallengeTaskConfig Config { get; private set; } = null!;

    public State Shown { get; private set; }

    public DailyChallengeTaskEntity Entity => _day.Entity.GetTaskByID(Config.TaskID)!;

    public void Initialize(DailyChallengeDayHandler day, DailyChallengeTaskConfig config)
    {
        (_day, Config) = (day, config);
        int goal = config.RewardData.NeededPoint;
        day.Concept.Dress(Node.Get<DailyChallengeTheme>()!);
        TaskImage.Sprite = Sprite.Get(PictureOf(config.DailyChallengeTaskType));
        DescriptionText.Text = Localizer.Text($"key_task_{config.DailyChallengeTaskType}", goal);
        RewardImage.Show(config.RewardData.ReadAsOne(day.Concept.SpecialChestSprites), tellsMore: true);
        WeeklyPointText.Text = $"+{config.WeeklyPoint}";
        // What has counted under the lock was never seen to move.
        int seen = Entity.LastTaskState == State.Locked ? Entity.Progress : Entity.LastProgress;
        TaskProgressBar.Initialize(goal, Math.Min(seen, goal));
        TaskProgressBar.SetText();
        DebugText.Text = $"#{config.TaskID}";
        DebugText.Node.SetActive(DebugOptions.Current.DailyChallengeDayShowTaskIDDebug);
        Show(Entity.LastTaskState);
    }

    public void Show(State state)
    {
        Shown = state;
        OpenView.SetActive(state != State.Locked);
        LockedView.SetActive(state == State.Locked);
        ClaimedView.SetActive(state == State.Claimed);
        ClaimButton.Node.SetActive(state == State.ReadyToClaim);
        TaskProgressBar.Node.SetActive(state == State.Default);
        ShowWeeklyPoints();
        Background.Sprite =
            state == State.Claimed ? ClaimedSprite
            : Config.IsExtraTask ? GoldenSprite
            : DefaultSprite;
        if (state == State.Locked)
            ShowLockedText();
    }

    /// <summary>When the week has no prize left, its points are worth nothing.</summary>
    public void ShowWeeklyPoints() => WeeklyPoints.SetActive(Shown is not State.Claimed && _day.Week is { IsAllRewardsClaimed: false });

    public void ShowLockedText()
    {
        int left = _day.Config.TaskConfigList.Count - _day.CompletedTaskCount;
        LockedText.Text = Localizer.Text(
            left switch
            {
                0 => "key_task_unlocked",
                1 => "key_task_locked_single",
                _ => "key_task_locked",
            },
            left
        );
    }

    private static string PictureOf(FeatureTaskType type) =>
        type switch
        {
            FeatureTaskType.CollectCoin => "coin",
            FeatureTaskType.SpendEnergy => "energy",
            FeatureTaskType.SpendGem => "gem",
            FeatureTaskType.CompleteTask => "challenge/serve",
            FeatureTaskType.SpinJackpot => "daily/wheel-icon",
            FeatureTaskType.BuyBubble => "bubble",
            FeatureTaskType.UseBooster => "booster-1",
            _ => "challenge/merge",
        };

    /// <summary>Goes on from what the player last saw, and ends with a bounce if the task is done.</summary>
    public async Task OnPopupOpenAnimationsComplete()
    {
        int goal = Config.RewardData.NeededPoint;
        var (from, to) = (Math.Min(Entity.LastProgress, goal), Math.Min(Entity.Progress, goal));
        Entity.NoteSeen();
        if (Shown != State.Default)
            return;
        if (to > from)
        {
            _ = Tween
                .Value(from, to, TaskProgressBar.Duration, value => TaskProgressBar.SetText((int)value, goal), Node)
                .With(Ease.OutQuad);
            await TaskProgressBar.SetFillAmountAsync(to);
        }
        if (Entity.TaskState != Shown)
            await ChangeTo(Entity.TaskState);
    }

    /// <summary>The new face appears while the row is at its smallest.</summary>
    public async Task ChangeTo(State state)
    {
        await Body.ScaleTo(0.88f, 0.12f).With(Ease.InQuad).Wait(Life);
        Show(state);
        SoundRaiser.Raise(SoundController.Sounds.MetaTaskTick);
        Effects.Play("CollectSparks", (state == State.ReadyToClaim ? ClaimButton.Node : TaskImage.Node).WorldPosition);
        await Body.ScaleTo(1, 0.3f).With(Ease.OutBack).Wait(Life);
    }

    /// <summary>The lock springs, and the first golden task comes out from under it.</summary>
    /// <param name="stage">The list would cut it off.</param>
    public async Task PlayLockedOpenAnimation(Node stage)
    {
        Lock.Node.SetParent(stage);
        SoundRaiser.Raise(SoundController.Sounds.EndlessLockAnimation);
        await Lock.PlayOnce("LOCK_ANIM");
        Effects.Play("Confetti", Lock.Node.WorldPosition);
        await ChangeTo(Entity.TaskState);
    }
}
