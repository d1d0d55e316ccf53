namespace RibbonRoom;

// What the icon is told: currency that hits it, a claimed step's rewards that have landed, the end of its turn.
public partial class RecurringEventIcon
    : IEventReceiver<RewardsShowEvents.RewardsShowOpened>,
        IEventReceiver<RecurringEvent.EventFinished>,
        IEventReceiver<CollectableEvents.FindCounterIcon>
{
    private const float UpdateDelaySeconds = 0.1f;

    /// <summary>The first piece of a flight brings the new count.</summary>
    /// <param name="hitStrength">How hard it hits.</param>
    public void AnimateHitAndPoints(int points, int hitStrength = 0)
    {
        SoundEffects.Play(SoundController.Sounds.SeasonPassIconHit);
        AnimatePoints(points, hitStrength);
    }

    /// <summary>A piece has arrived.</summary>
    /// <param name="amount">What it brings, where the icon counts that.</param>
    public virtual void OnPieceArrived(int amount = 0)
    {
        PlayHitEffect();
        GoalImage.Node.KillTweens();
        GoalImage.Node.SetScale(1.1f);
        AnimationLoop.Named("Punch").StartAnimation(GoalImage.Node);
    }

    /// <summary>A claimed step's rewards have landed: the next step makes its entrance.</summary>
    public async Task ShowNextStep()
    {
        using var scrollLock = Node.GetComponentInParents<TaskStripController>()?.LockScrolling();
        var entranceSeconds = PlayEntranceAnimation();
        await Async.Delay(Math.Min(entranceSeconds, MaxPopupDelaySeconds), DestroyToken);
        // One that is over says farewell at home.
        if (Handler.IsActive && !PopupManager.IsAnyPopupActive())
            Handler.OpenPopup(isAutomatic: true);
    }

    /// <summary>The icon changes to the next step while a rewards show covers it.</summary>
    public virtual void OnEvent(RewardsShowEvents.RewardsShowOpened e) => Tween.CallAfter(UpdateDelaySeconds, UpdateUI, Node);

    public void OnEvent(RecurringEvent.EventFinished e)
    {
        if (e.EventHandler == Handler)
            UpdateCountdown();
    }

    public void OnEvent(CollectableEvents.FindCounterIcon e)
    {
        if (e.Type == CounterKind.RecurringEvent)
            e.ReceiveIcon(GetFlightTarget());
    }

    protected virtual void AnimatePoints(int points, int hitStrength)
    {
        var hasFilledUp = !IsClaimable && Handler.IsCurrentRewardClaimable();
        IsClaimable |= hasFilledUp;
        ShowProgress(points, animate: true);
        if (hasFilledUp)
            Tween.CallAfter(ProgressBar.Duration, ShowClaimableUnlessClaimed, Node);
    }

    /// <summary>Many pieces come at once, and the icon must be seen through all their stars.</summary>
    protected void PlayHitEffect() => Effects.PlayInFrontOf("CounterStars", GetFlightTarget());

    /// <summary>The next step makes its entrance; returns how many seconds that takes.</summary>
    protected virtual float PlayEntranceAnimation()
    {
        UpdateUI();
        return MaxPopupDelaySeconds;
    }

    /// <summary>While the bar was filling up, the step may have been claimed already.</summary>
    private void ShowClaimableUnlessClaimed()
    {
        if (IsClaimable)
            OnStepBecameClaimable();
    }
}
