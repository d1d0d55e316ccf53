namespace RibbonRoom;

/// <summary>The icon of an event whose popup pays as it opens: a claim only leads there.</summary>
public abstract class TravelIcon : PopupPaidIcon
{
    protected override void ClaimReward()
    {
        if (Handler.IsGoingToMaxOut())
            OpenFinishedPopupOnLastRewardClaim();
        else
            Handler.ShowGenericPopup(byItself: true);
    }
}
