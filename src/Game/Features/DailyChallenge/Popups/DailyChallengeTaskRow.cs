/*
 * Draws one task of the day and animates its changes. Initialize starts from the state and
 * progress that the player last saw, and AnimateNewProgress later catches up with the current
 * ones, first the bar and then the state. Each change of state goes through ShowTaskState, which
 * derives the visible views, button, bar and background from one State value. What is shown can
 * therefore lag behind the entity until the animations have run. Initialize must come first, as
 * the other methods rely on _day and Config.
 */
using State = RibbonRoom.DailyChallengeTaskState;

namespace RibbonRoom;

/// <summary>A row in the list of the day: one task, or the lock for all extra tasks.</summary>
public sealed class DailyChallengeTaskRow : Component
{
    /// <summary>Contains all visible parts of the row. Animations move only this node.</summary>
    public Node AnimatedRowContent = null!;
    public Picture Background = null!;
    public Picture TaskImage = null!;
    public Label DescriptionText = null!;
    public Label UnlockConditionText = null!;
    public ProgressBar TaskProgressBar = null!;
    public RewardView RewardImage = null!;
    public Node WeeklyPointsBadge = null!;
    public Label WeeklyPointsText = null!;

    /// <summary>The id of the task, for testers.</summary>
    public Label TaskIdText = null!;
    public Button ClaimButton = null!;
    public Figure LockFigure = null!;
    public Node UnlockedView = null!,
        LockedView = null!,
        ClaimedView = null!;
    public Sprite DefaultBackgroundSprite = null!,
        GoldenBackgroundSprite = null!,
        ClaimedBackgroundSprite = null!;

    private DailyChallengeDayHandler _day = null!;

    public DailyChallengeTaskConfig Config { get; private set; } = null!;

    /// <summary>
    /// The list sorts and hides rows by this value, so after a change the row keeps its place until
    /// the list is sorted again.
    /// </summary>
    public State ShownTaskState { get; private set; }

    /// <summary>
    /// Looked up at each access. The saved day must contain the task, since a missing one is not
    /// checked for.
    /// </summary>
    public DailyChallengeTaskEntity Entity => _day.SavedDay.FindTask(Config.TaskID)!;

    public void Initialize(DailyChallengeDayHandler day, DailyChallengeTaskConfig config)
    {
        // Both values are stored before anything else, because Entity needs them and is read
        // further down.
        _day = day;
        Config = config;
        int goal = config.RewardData.NeededPoint;
        day.Content.ApplyTheme(Node.GetComponent<DailyChallengeThemedViewParts>()!);
        TaskImage.Sprite = Sprite.Get(GetTaskPictureName(config.DailyChallengeTaskType));
        DescriptionText.Text = Localizer.GetText($"key_task_{config.DailyChallengeTaskType}", goal);
        RewardImage.ShowReward(config.RewardData.CombineRewardsIntoSingleEntry(day.Content.SpecialChestSprites), opensTooltip: true);
        WeeklyPointsText.Text = $"+{config.WeeklyPoint}";
        // Progress that was made while the task was locked is shown without an animation.
        ShowLastSeenProgress(goal);
        TaskIdText.Text = $"#{config.TaskID}";
        TaskIdText.Node.SetActive(DebugOptions.Current.DailyChallengeDayShowTaskIDDebug);
        // A task that was finished since the last look first appears in its old state, so that its
        // change can be animated.
        ShowTaskState(Entity.LastTaskState);
    }

    private void ShowLastSeenProgress(int requiredPoints)
    {
        bool wasLockedWhenLastShown = Entity.LastTaskState == State.Locked;
        // A task last seen locked with LastProgress 0 and Progress 4 starts at 4, while one last
        // seen open starts at its LastProgress.
        int shownProgress = wasLockedWhenLastShown ? Entity.Progress : Entity.LastProgress;
        // Progress can exceed the goal, so 12 points towards 10 are shown as 10.
        TaskProgressBar.Initialize(requiredPoints, Math.Min(shownProgress, requiredPoints));
        TaskProgressBar.UpdateProgressText();
    }

    public void ShowTaskState(State state)
    {
        // Set before the badge is updated, because UpdateWeeklyPointsBadge reads it.
        ShownTaskState = state;
        UnlockedView.SetActive(state != State.Locked);
        LockedView.SetActive(state == State.Locked);
        // Shown in addition to the unlocked view, which stays active for claimed tasks.
        ClaimedView.SetActive(state == State.Claimed);
        ClaimButton.Node.SetActive(state == State.ReadyToClaim);
        // The bar is there only while the task is open. Once it is ready to claim, the button is
        // shown and the bar is hidden.
        TaskProgressBar.Node.SetActive(state == State.Default);
        UpdateWeeklyPointsBadge();
        // Claimed is tested first, so a claimed extra task loses its golden background.
        Background.Sprite =
            state == State.Claimed ? ClaimedBackgroundSprite
            : Config.IsExtraTask ? GoldenBackgroundSprite
            : DefaultBackgroundSprite;
        if (state == State.Locked)
            UpdateUnlockConditionText();
    }

    /// <summary>Shows the task's points for the week, unless the task was claimed or the week has no rewards left.</summary>
    public void UpdateWeeklyPointsBadge() =>
        WeeklyPointsBadge.SetActive(ShownTaskState is not State.Claimed && _day.WeekHandler is { AreAllRewardsClaimed: false });

    public void UpdateUnlockConditionText()
    {
        // Tasks whose reward is still unclaimed count as remaining: with four of five claimed, one
        // is left and the singular text is used.
        int remainingTaskCount = _day.DayConfig.TaskConfigList.Count - _day.ClaimedOrdinaryTaskRewardCount;
        UnlockConditionText.Text = Localizer.GetText(
            remainingTaskCount switch
            {
                0 => "key_task_unlocked",
                1 => "key_task_locked_single",
                _ => "key_task_locked",
            },
            remainingTaskCount
        );
    }

    /// <summary>
    /// Types without a case of their own get the merge picture.
    /// </summary>
    private static string GetTaskPictureName(DailyChallengeTaskType type) =>
        type switch
        {
            DailyChallengeTaskType.CollectCoin => "coin",
            DailyChallengeTaskType.SpendEnergy => "energy",
            DailyChallengeTaskType.SpendGem => "gem",
            DailyChallengeTaskType.CompleteTask => "challenge/serve",
            DailyChallengeTaskType.SpinJackpot => "daily/wheel-icon",
            DailyChallengeTaskType.BuyBubble => "bubble",
            DailyChallengeTaskType.UseBooster => "booster-1",
            _ => "challenge/merge",
        };

    /// <summary>Animates the progress since the player last saw the task.</summary>
    public async Task AnimateNewProgress()
    {
        int goal = Config.RewardData.NeededPoint;
        // Read before MarkProgressSeen, or the starting point of the animation would be lost.
        int shownProgress = Math.Min(Entity.LastProgress, goal);
        int newProgress = Math.Min(Entity.Progress, goal);
        // Placed before the return and the waits, so rows without an animation are marked too, and
        // closing the popup midway does not undo it.
        Entity.MarkProgressSeen();
        if (ShownTaskState != State.Default)
            return;
        // With a goal of 10, going from 7 to 12 animates from 7 to 10. Going from 12 to 15 gives
        // 10 on both sides and skips the bar.
        if (newProgress > shownProgress)
            await AnimateProgressBar(shownProgress, newProgress, goal);
        // Follows the bar, so that a finished task changes its look only after the bar has
        // arrived.
        if (Entity.TaskState != ShownTaskState)
            await AnimateToTaskState(Entity.TaskState);
    }

    private async Task AnimateProgressBar(int shownProgress, int newProgress, int goal)
    {
        // The text counts up beside the bar for the same duration, and only the bar is awaited.
        // The cast drops fractions, so 7.9 still reads 7.
        _ = Tween
            .AnimateValue(
                shownProgress,
                newProgress,
                TaskProgressBar.Duration,
                value => TaskProgressBar.UpdateProgressText((int)value, goal),
                Node
            )
            .SetEase(Ease.OutQuad);
        await TaskProgressBar.AnimateToValueAndWait(newProgress);
    }

    /// <summary>Shrinks the row, changes its appearance, and lets it grow again.</summary>
    public async Task AnimateToTaskState(State state)
    {
        await AnimatedRowContent.ScaleTo(0.88f, 0.12f).SetEase(Ease.InQuad).WaitForEnd(DestroyToken);
        // The views are swapped at the smallest size, 0.12 seconds in, which makes the jump
        // between them less visible.
        ShowTaskState(state);
        SoundEffects.Play(SoundController.Sounds.MetaTaskTick);
        // The claim button is active only when the task is ready to claim, so for other states the
        // sparks start at the task's picture.
        VisualEffects.Play("CollectSparks", (state == State.ReadyToClaim ? ClaimButton.Node : TaskImage.Node).WorldPosition);
        await AnimatedRowContent.ScaleTo(1, 0.3f).SetEase(Ease.OutBack).WaitForEnd(DestroyToken);
    }

    /// <summary>Opens the lock, and shows the first extra task in its place.</summary>
    /// <param name="animationParent">A node above the list, which would otherwise clip the lock.</param>
    public async Task PlayUnlockAnimation(Node animationParent)
    {
        LockFigure.Node.SetParent(animationParent);
        SoundEffects.Play(SoundController.Sounds.EndlessLockAnimation);
        await LockFigure.PlayClipToEnd("LOCK_ANIM");
        VisualEffects.Play("Confetti", LockFigure.Node.WorldPosition);
        // The state is read after the clip. Progress also counts under the lock, so the row may go
        // straight to ready to claim.
        await AnimateToTaskState(Entity.TaskState);
    }
}
