namespace RibbonRoom;

// What the icon is told: currency that hits it, a claimed step's rewards that have landed, the end of its turn.
public partial class RecurringEventIcon
    : IEventReceiver<RewardsShowAreaEvent.Opened>,
        IEventReceiver<RecurringEvent.FinishEventOnUpdateTick>,
        IEventReceiver<CollectibleEvent.GetCollectibleImages>
{
    private const float UnderTheShow = 0.1f;

    /// <summary>The first piece of a flight brings the new count.</summary>
    /// <param name="impact">How hard it hits.</param>
    public void ShowPoints(int points, int impact = 0)
    {
        SoundRaiser.Raise(SoundController.Sounds.SeasonPassIconHit);
        CountUp(points, impact);
    }

    /// <summary>A piece has arrived.</summary>
    /// <param name="amount">What it brings, where the icon counts that.</param>
    public virtual void Hit(int amount = 0)
    {
        PlayPointHitParticle();
        GoalImage.Node.KillTweens();
        GoalImage.Node.SetScale(1.1f);
        AnimationLoop.Named("Punch").StartAnim(GoalImage.Node);
    }

    /// <summary>A claimed step's rewards have landed: the next step makes its entrance.</summary>
    public async Task ComeBack()
    {
        using var still = Node.GetInParents<BoardScrollableAreaController>()?.HoldStill();
        await Async.Delay(Math.Min(AppearAnim(), MIN_DELAY_TIME_FOR_MAIN_POPUP_OPENING), Life);
        // One that is over says farewell at home.
        if (Handler.IsActive && !PopupManager.IsAnyPopupActive())
            Handler.ShowGenericPopup(byItself: true);
    }

    /// <summary>The icon changes to the next step while a rewards show covers it.</summary>
    public virtual void OnEvent(RewardsShowAreaEvent.Opened e) => Tween.After(UnderTheShow, UpdateUI, Node);

    public void OnEvent(RecurringEvent.FinishEventOnUpdateTick e)
    {
        if (e.recurringEventHandlerBase == Handler)
            Repaint();
    }

    public void OnEvent(CollectibleEvent.GetCollectibleImages e)
    {
        if (e.Type == CounterKind.RecurringEvent)
            e.CollectableTarget(GetParticleTarget());
    }

    protected virtual void CountUp(int points, int impact)
    {
        var hasFilledUp = !IsClaimable && Handler.CanCurrentRewardClaimable();
        IsClaimable |= hasFilledUp;
        ShowProgress(points, animate: true);
        if (hasFilledUp)
            Tween.After(ProgressBar.Duration, BecomeClaimableIfStill, Node);
    }

    /// <summary>Many pieces come at once, and the icon must be seen through all their stars.</summary>
    protected void PlayPointHitParticle() => Effects.PlayOver("CounterStars", GetParticleTarget());

    /// <summary>The next step makes its entrance; returns how many seconds that takes.</summary>
    protected virtual float AppearAnim()
    {
        UpdateUI();
        return MIN_DELAY_TIME_FOR_MAIN_POPUP_OPENING;
    }

    /// <summary>While the bar was filling up, the step may have been claimed already.</summary>
    private void BecomeClaimableIfStill()
    {
        if (IsClaimable)
            BecomeClaimable();
    }
}
