namespace RibbonRoom;

/// <summary>
/// An event's icon on the strip: how far the current step has come, and the time that is left. When the step can be claimed, a tap
/// claims it; an event that is over leads home, to its farewell.
/// </summary>
public partial class RecurringEventIcon : ScrollableItem
{
    /// <summary>The longest wait before the main popup opens after a claim.</summary>
    protected const float MIN_DELAY_TIME_FOR_MAIN_POPUP_OPENING = 1;

    private const float LongestWaitForClaim = 6;

    public Button PopupButton = null!;
    public CountdownBackgroundController Countdown = null!;

    /// <summary>Shown while the step cannot be claimed.</summary>
    public Node ProgressParent = null!;
    public ProgressBar ProgressBar = null!;

    /// <summary>Shown once it can.</summary>
    public Node ClaimableParent = null!;
    public Label? ClaimableText;

    /// <summary>What the flying currency aims at.</summary>
    public Picture GoalImage = null!;

    /// <summary>What the current step pays first, where the icon has room for it.</summary>
    public BaseRewardImage? RewardImage;

    public RecurringEventHandlerBase Handler => (RecurringEventHandlerBase)Feature!;

    protected bool IsFinished => Handler.EventState == EventState.Finished;

    /// <summary>What the icon shows, which a flight brings up to the event's own answer.</summary>
    protected bool IsClaimable { get; private set; }

    protected RecurringRewardData? CurrentStep => Handler.CurrentRewardData;

    /// <summary>Shows the event as it stands now.</summary>
    public virtual void UpdateUI()
    {
        IsClaimable = Handler.CanCurrentRewardClaimable();
        ShowProgress(Handler.Progress, animate: false);
        ShowClaimable(IsClaimable);
        SetRewardImageForSingle();
    }

    /// <summary>Where currency flies to.</summary>
    public virtual Node GetParticleTarget() => GoalImage.Node;

    public void OnClicked()
    {
        if (IsFinished)
            Leave(() => SceneController.Instance?.ScreenNavigator.OpenMetaScreen());
        else if (!Handler.CanCurrentRewardClaimable())
            Handler.ShowGenericPopup();
        else
        {
            SoundRaiser.RaiseButtonPress();
            Leave(Handler.Claim);
        }
    }

    /// <summary>The player has pressed the button that names the claim: when that popup has gone, it follows.</summary>
    public async Task ClaimOnceInView()
    {
        EventBus<TaskEvent.FocusScrollableItem>.Raise(new(Node));
        var latest = Time.Now + LongestWaitForClaim;
        await Async.Until(() => Time.Now > latest || PlayerActivity.IsFree, Life);
        if (Time.Now <= latest && Handler.CanCurrentRewardClaimable())
            OnClicked();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (Handler.Content.Look.Goal is { } goal)
            GoalImage.Sprite = goal;
        ClaimableText?.Text = Handler.Text("key_reward_get");
        UpdateUI();
        Repaint();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (!IsFinished)
            Repaint();
    }

    private void Repaint()
    {
        if (IsFinished)
            SetFinishedIcon();
        else
            Countdown.ArrangeCountdown(Math.Max(0, Handler.RemainingTime));
    }

    /// <summary>The turn is over, and its farewell waits at home.</summary>
    protected virtual void SetFinishedIcon() => Countdown.ArrangeFinished();

    /// <param name="then">What the tap leads to.</param>
    protected virtual void Leave(Action then) => then();

    protected void ShowProgress(int progress, bool animate)
    {
        var needed = CurrentStep?.NeededPoint ?? 0;
        ProgressBar.SetText(Math.Min(progress, needed), needed);
        if (animate)
            ProgressBar.SetFillAmount(Math.Min(progress, needed));
        else
            ProgressBar.Initialize(needed, Math.Min(progress, needed));
    }

    private void ShowClaimable(bool isClaimable)
    {
        ProgressParent.SetActive(!isClaimable);
        ClaimableParent.SetActive(isClaimable);
        ClaimableParent.KillTweens();
        ClaimableParent.SetScale(1);
        if (isClaimable)
            AnimationLoop.Named("Pulse").StartAnim(ClaimableParent);
    }

    /// <summary>The step has just been reached: the icon says so, and the strip brings it into view.</summary>
    protected virtual void BecomeClaimable()
    {
        ShowClaimable(true);
        EventBus<TaskEvent.FocusScrollableItem>.Raise(new(Node));
    }

    private void SetRewardImageForSingle()
    {
        if (RewardImage != null && CurrentStep.Read() is [var first, ..])
            RewardImage.Show(first with { Caption = "" });
    }
}
