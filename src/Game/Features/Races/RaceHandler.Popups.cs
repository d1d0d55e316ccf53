namespace VevazAzovaz.RecurringEvents.RaceEvent;

// When the race shows itself.
public abstract partial class RaceHandler
{
    /// <summary>The player races for the next chest.</summary>
    public override RecurringRewardData? TopPrize => CurrentRewardData;

    /// <summary>The last sprint's chest is opened in the popup like any other.</summary>
    public override bool CanRewardClaimableOnMeta() => false;

    /// <summary>After time has run out the race is shown until nothing is left to see in it; then comes the farewell.</summary>
    protected override bool HasLastShow => IsStarted && Race != null && (Extra.ShowLastMainPopup || IsChestDue || Race.HasUnseenMoves);

    public void OnMainPopupOpened()
    {
        (Extra.ShowLastMainPopup, Extra.FirstMainPopupOfSprint) = (false, false);
        if (IsActive)
            Race!.ResumeRace();
        SaveBoard();
    }

    /// <summary>The player has seen how it ended.</summary>
    public void SetLastShown() => Extra.ShowLastMainPopup = false;

    public void AnnounceNextSprint() => ArrangePopups(isAsked: true);

    protected override void ArrangePopups(bool isAsked = false)
    {
        base.ArrangePopups(isAsked);
        if (IsNewRaceDue())
            PopupManager.EnqueueNewRace(this, IsNewRaceDue);
    }

    private bool IsNewRaceDue() => IsActive && Race is { ShowNewRace: true };
}
