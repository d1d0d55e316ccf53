namespace VevazAzovaz.RecurringEvents;

/// <summary>The van on the strip. It is the map that pays, so a claim only opens it.</summary>
public sealed class RushIcon : RecurringEventIcon, IEventReceiver<RecurringEvent.RewardClaimed>, IPerformCameraChangeAnimation
{
    public Figure Van = null!;

    public override Node GetParticleTarget() => Van.Node;

    public void OnEvent(RecurringEvent.RewardClaimed e)
    {
        if (e.RecurringEventId == Handler.ID)
            UpdateUI();
    }

    public void PerformCameraChangeAnimation(bool appear)
    {
        if (!appear)
            return;
        Van.Play("JUMP");
        Van.Queue("GO", loop: true);
    }

    protected override void ClaimReward()
    {
        if (Handler.IsGoingToMaxOut())
            OpenFinishedPopupOnLastRewardClaim();
        else
            Handler.ShowGenericPopup(false, false);
    }

    protected override void CurrencyHitIconAnimationFirstItemHit(int updateText, int impactLevel)
    {
        base.CurrencyHitIconAnimationFirstItemHit(updateText, impactLevel);
        Van.Play("TAP", track: 1);
    }
}
