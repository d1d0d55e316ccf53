namespace RibbonRoom;

/// <summary>
/// An event's icon on the strip: how far the current step has come, and the time that is left. When the step can be claimed, a tap
/// claims it; an event that is over leads home, to its farewell.
/// </summary>
public partial class RecurringEventIcon : TaskStripElement
{
    /// <summary>The longest wait before the main popup opens after a claim.</summary>
    protected const float MaxPopupDelaySeconds = 1;

    private const float MaxClaimWaitSeconds = 6;

    public Button PopupButton = null!;
    public FeatureCountdownView Countdown = null!;

    /// <summary>Shown while the step cannot be claimed.</summary>
    public Node ProgressParent = null!;
    public ProgressBar ProgressBar = null!;

    /// <summary>Shown once it can.</summary>
    public Node ClaimableParent = null!;
    public Label? ClaimableText;

    /// <summary>What the flying currency aims at.</summary>
    public Picture GoalImage = null!;

    /// <summary>What the current step pays first, where the icon has room for it.</summary>
    public RewardView? RewardImage;

    public RecurringEventHandlerBase Handler => (RecurringEventHandlerBase)Feature!;

    protected bool IsFinished => Handler.EventState == EventState.Finished;

    /// <summary>What the icon shows, which a flight brings up to the event's own answer.</summary>
    protected bool IsClaimable { get; private set; }

    protected RecurringRewardData? CurrentStep => Handler.CurrentRewardData;

    /// <summary>Shows the event as it stands now.</summary>
    public virtual void UpdateUI()
    {
        IsClaimable = Handler.IsCurrentRewardClaimable();
        ShowProgress(Handler.Progress, animate: false);
        ShowClaimable(IsClaimable);
        UpdateRewardImage();
    }

    /// <summary>Where currency flies to.</summary>
    public virtual Node GetFlightTarget() => GoalImage.Node;

    public void OnClicked()
    {
        if (IsFinished)
            PlayExitAnimation(() => SceneController.Instance?.ScreenNavigator.OpenMetaScreen());
        else if (!Handler.IsCurrentRewardClaimable())
            Handler.OpenPopup();
        else
        {
            SoundEffects.PlayButtonPress();
            PlayExitAnimation(Handler.ClaimReward);
        }
    }

    /// <summary>The player has pressed the button that names the claim: when that popup has gone, it follows.</summary>
    public async Task ClaimWhenVisible()
    {
        EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(Node));
        var latest = Time.GameSeconds + MaxClaimWaitSeconds;
        await Async.WaitUntil(() => Time.GameSeconds > latest || PlayerActivity.IsIdleWithoutPopup, DestroyToken);
        if (Time.GameSeconds <= latest && Handler.IsCurrentRewardClaimable())
            OnClicked();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (Handler.Content.Look.Goal is { } goal)
            GoalImage.Sprite = goal;
        ClaimableText?.Text = Handler.GetText("key_reward_get");
        UpdateUI();
        UpdateCountdown();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (!IsFinished)
            UpdateCountdown();
    }

    private void UpdateCountdown()
    {
        if (IsFinished)
            ShowFinished();
        else
            Countdown.ShowRemainingTime(Math.Max(0, Handler.CountdownMs));
    }

    /// <summary>The turn is over, and its farewell waits at home.</summary>
    protected virtual void ShowFinished() => Countdown.ShowFinished();

    /// <param name="onComplete">What the tap leads to.</param>
    protected virtual void PlayExitAnimation(Action onComplete) => onComplete();

    protected void ShowProgress(int progress, bool animate)
    {
        var neededPoints = CurrentStep?.NeededPoint ?? 0;
        var shownPoints = Math.Min(progress, neededPoints);
        ProgressBar.SetText(shownPoints, neededPoints);
        if (animate)
            ProgressBar.AnimateToValue(shownPoints);
        else
            ProgressBar.Initialize(neededPoints, shownPoints);
    }

    private void ShowClaimable(bool isClaimable)
    {
        ProgressParent.SetActive(!isClaimable);
        ClaimableParent.SetActive(isClaimable);
        ClaimableParent.KillTweens();
        ClaimableParent.SetScale(1);
        if (isClaimable)
            AnimationLoop.Named("Pulse").StartAnimation(ClaimableParent);
    }

    /// <summary>The step has just been reached: the icon says so, and the strip brings it into view.</summary>
    protected virtual void OnStepBecameClaimable()
    {
        ShowClaimable(true);
        EventBus<TaskEvents.ScrollToTaskStripElement>.Raise(new(Node));
    }

    private void UpdateRewardImage()
    {
        if (RewardImage != null && CurrentStep.GetValidEntries() is [var first, ..])
            RewardImage.ShowReward(first with { Caption = "" });
    }
}
