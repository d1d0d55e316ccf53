namespace RibbonRoom;

// What the icon hears: currency that hits it, a claimed step's rewards that have landed, the end of its turn.
public partial class RecurringEventIcon
    : IEventReceiver<RecurringEvent.CurrencyHitIconAnimationFirstItemHit>,
        IEventReceiver<RecurringEvent.CurrencyHitIconAnimation>,
        IEventReceiver<RecurringEvent.UpdateRecurringEventBoardIconOnAnimatedRewardItemFinished>,
        IEventReceiver<RewardsShowAreaEvent.Opened>,
        IEventReceiver<RecurringEvent.FinishEventOnUpdateTick>,
        IEventReceiver<CollectibleEvent.GetCollectibleImages>
{
    private const float UnderTheShow = 0.1f;

    public void OnEvent(RecurringEvent.CurrencyHitIconAnimationFirstItemHit e)
    {
        if (e.RecurringEventId != Handler.ID)
            return;
        SoundRaiser.Raise(SoundController.Sounds.SeasonPassIconHit);
        CurrencyHitIconAnimationFirstItemHit(e.UpdateText, e.AnimationImpactLevel);
    }

    public void OnEvent(RecurringEvent.CurrencyHitIconAnimation e)
    {
        if (e.RecurringEventId == Handler.ID)
            CurrencyHitIconAnimation(e.AnimationImpactLevel, e.RewardAmount);
    }

    public void OnEvent(RecurringEvent.UpdateRecurringEventBoardIconOnAnimatedRewardItemFinished e)
    {
        if (e.RecurringEventId == Handler.ID)
            UpdateRecurringEventBoardIcon().Forget();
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

    /// <summary>The first piece of a flight brings the new count.</summary>
    protected virtual void CurrencyHitIconAnimationFirstItemHit(int updateText, int impactLevel)
    {
        var hasFilledUp = !IsClaimable && Handler.CanCurrentRewardClaimable();
        IsClaimable |= hasFilledUp;
        ShowProgress(updateText, animate: true);
        if (hasFilledUp)
            Tween.After(ProgressBar.Duration, BecomeClaimableIfStill, Node);
    }

    protected virtual void CurrencyHitIconAnimation(int impactLevel, int rewardAmount)
    {
        PlayPointHitParticle();
        GoalImage.Node.KillTweens();
        GoalImage.Node.SetScale(1.1f);
        AnimationLoop.Named("Punch").StartAnim(GoalImage.Node);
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

    private async Task UpdateRecurringEventBoardIcon()
    {
        using var still = Node.GetInParents<BoardScrollableAreaController>()?.HoldStill();
        await Async.Delay(Math.Min(AppearAnim(), MIN_DELAY_TIME_FOR_MAIN_POPUP_OPENING), Life);
        // One that is over says farewell at home.
        if (Handler.IsActive && !PopupManager.IsAnyPopupActive())
            Handler.ShowGenericPopup(byItself: true);
    }
}
