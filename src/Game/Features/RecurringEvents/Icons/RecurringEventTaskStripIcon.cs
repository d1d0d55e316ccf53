namespace RibbonRoom;

/// <summary>
/// The event's icon on the task strip, with the progress of the current step and the remaining time. A tap claims a completed step. After
/// the event, a tap leads to the home screen, where the end popup opens.
/// </summary>
public partial class RecurringEventTaskStripIcon : TaskStripEntry
{
    /// <summary>The longest wait before the main popup opens after a claim.</summary>
    protected const float MaxSecondsFromClaimToPopup = 1;

    private const float ClaimTimeoutSeconds = 6,
        SecondsToSeeCustomersFirst = 3;

    public Button PopupButton = null!;
    public FeatureCountdownView Countdown = null!;

    /// <summary>Shown while the step cannot be claimed.</summary>
    public Node StepProgressView = null!;
    public ProgressBar ProgressBar = null!;

    /// <summary>Shown while the step can be claimed.</summary>
    public Node ClaimableStepView = null!;
    public Label? ClaimableText;

    /// <summary>The picture to which gained currency flies.</summary>
    public Picture GoalImage = null!;

    /// <summary>The first reward of the current step, if the icon has room for it.</summary>
    public RewardView? RewardImage;

    public RecurringEventHandlerBase Handler => (RecurringEventHandlerBase)Feature!;

    public override int OrderAmongFeatureIcons => Handler.Content.DisplayOrder;

    protected bool IsEventFinished => Handler.EventState == RecurringEventState.Finished;

    /// <summary>
    /// True if the icon shows the step as claimable. The icon shows this only after the flying currency has arrived, although the event
    /// already counts it.
    /// </summary>
    protected bool IsStepShownAsClaimable { get; private set; }

    protected RecurringEventStepData? CurrentStepData => Handler.Progress.CurrentStep;

    /// <summary>Shows the event's current state without an animation.</summary>
    public virtual void UpdateEventIcon()
    {
        IsStepShownAsClaimable = Handler.Progress.IsCurrentStepClaimable;
        ShowStepProgress(Handler.Progress.PointsInCurrentStep, animate: false);
        SetStepShownAsClaimable(IsStepShownAsClaimable);
        UpdateRewardImage();
    }

    public virtual Node GetFlightTarget() => GoalImage.Node;

    public void OnIconClicked()
    {
        if (IsEventFinished)
            PlayExitAnimation(() => BoardSceneController.Instance?.ScreenNavigator.OpenMetaScreen());
        else if (!Handler.Progress.IsCurrentStepClaimable)
            Handler.OpenEventPopup();
        else
        {
            SoundEffects.PlaySoundOfButtonPress();
            PlayExitAnimation(Handler.ClaimRewards);
        }
    }

    /// <summary>Claims the step as soon as no popup covers the icon.</summary>
    public async Task ClaimRewardWhenIconVisible()
    {
        CurrentGame.TaskStrip?.ScrollToEntry(Node);
        var latestClaimTime = Time.GameSeconds + ClaimTimeoutSeconds;
        await Async.WaitUntil(() => Time.GameSeconds > latestClaimTime || ScreenIdleCheck.IsScreenIdleWithoutPopup, DestroyToken);
        if (Time.GameSeconds <= latestClaimTime && Handler.Progress.IsCurrentStepClaimable)
            OnIconClicked();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (Handler.Content.Look.Goal is { } goal)
            GoalImage.Sprite = goal;
        ClaimableText?.Text = Handler.GetEventText("key_reward_get");
        UpdateEventIcon();
        UpdateCountdown();
        // The step may have become claimable before the game was closed. After a start, the player sees the customers first.
        if (IsStepShownAsClaimable)
            Tween.CallAfter(SecondsToSeeCustomersFirst, ShowIconWhenPlayerIsIdle, Node);
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (!IsEventFinished)
            UpdateCountdown();
    }

    private void UpdateCountdown()
    {
        if (IsEventFinished)
            ShowEventAsFinished();
        else
            Countdown.ShowCountdown(Math.Max(0, Handler.CurrentRun.MsUntilNextStartOrEnd));
    }

    protected virtual void ShowEventAsFinished() => Countdown.ShowFinishedText();

    protected virtual void PlayExitAnimation(Action onComplete) => onComplete();

    protected void ShowStepProgress(int pointsInStep, bool animate)
    {
        var neededPoints = CurrentStepData?.NeededPoint ?? 0;
        var shownPoints = Math.Min(pointsInStep, neededPoints);
        ProgressBar.UpdateProgressText(shownPoints, neededPoints);
        if (animate)
            ProgressBar.AnimateToValue(shownPoints);
        else
            ProgressBar.Initialize(neededPoints, shownPoints);
    }

    private void SetStepShownAsClaimable(bool isClaimable)
    {
        StepProgressView.SetActive(!isClaimable);
        ClaimableStepView.SetActive(isClaimable);
        ClaimableStepView.KillTweens();
        ClaimableStepView.SetScale(1);
        if (isClaimable)
            AnimationPreset.GetByName("Pulse").StartAnimation(ClaimableStepView);
    }

    protected virtual void OnStepBecameClaimable()
    {
        SetStepShownAsClaimable(true);
        ShowIconWhenPlayerIsIdle();
    }

    private void ShowIconWhenPlayerIsIdle()
    {
        var scrolling = Node.GetComponentInParents<TaskStripController>()?.Scrolling;
        scrolling?.ShowEntryWhenPlayerIsIdle(Node, () => Handler.Progress.IsCurrentStepClaimable).FireAndForget();
    }

    private void UpdateRewardImage()
    {
        if (RewardImage != null && CurrentStepData.GetValidRewards() is [var first, ..])
            RewardImage.ShowReward(first with { AmountText = "" });
    }
}
