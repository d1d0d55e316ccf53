namespace VevazAzovaz.RecurringEvents;

/// <summary>The studio on the strip: its brush dabs whenever coins come in.</summary>
public sealed class ArtStudioIcon
    : RecurringEventIcon,
        IEventReceiver<RecurringEvent.RewardClaimed>,
        IEventReceiver<SpecialTaskEvents.SpecialTaskAnimationStatusChange>
{
    public Figure EmblemFigure = null!;

    private bool _isCovered;

    public override Node GetParticleTarget() => EmblemFigure.Node;

    public void OnEvent(RecurringEvent.RewardClaimed e)
    {
        if (e.RecurringEventId == Handler.ID)
            UpdateUI();
    }

    /// <summary>What comes in during a story task's show is counted when that has closed.</summary>
    public void OnEvent(SpecialTaskEvents.SpecialTaskAnimationStatusChange e) => _isCovered = e.IsActive;

    protected override void ClaimReward()
    {
        if (Handler.IsGoingToMaxOut())
            OpenFinishedPopupOnLastRewardClaim();
        else
            Handler.ClaimCurrentStep();
    }

    protected override void CurrencyHitIconAnimationFirstItemHit(int updateText, int impactLevel)
    {
        if (_isCovered)
            return;
        EmblemFigure.Play("Animation");
        base.CurrencyHitIconAnimationFirstItemHit(updateText, impactLevel);
    }
}

/// <summary>The studio at home, where steps can be claimed as well.</summary>
public sealed class ArtStudioHomeIcon : RecurringEventHomeIcon
{
    public override void OpenPopup()
    {
        if (!IsFinished && Handler.IsActive && Handler.CanCurrentRewardClaimable() && !Handler.IsGoingToMaxOut())
        {
            PopupManager.RemoveRecurringEventLocationPopupRequests(Handler.ID);
            Handler.ClaimCurrentStep();
        }
        else
            base.OpenPopup();
    }
}
