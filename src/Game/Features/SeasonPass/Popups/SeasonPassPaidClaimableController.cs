namespace RibbonRoom;

/// <summary>A present for pass holders. Without a pass a lock hangs on it, and a tap leads to the offer.</summary>
public sealed class SeasonPassPaidClaimableController : SeasonPassClaimableController
{
    public Figure PhaseLock = null!;

    protected override bool IsPaid => true;

    public override void Refresh(bool isReached)
    {
        base.Refresh(isReached);
        PhaseLock.Node.SetActive(!Popup.Record.IsPaid || Popup.IsLocked);
        if (!Popup.IsLocked)
            return;
        IsWaiting = false;
        TickImage.SetActive(false);
        ClaimButton.Node.SetActive(false);
        Glow.SetActive(false);
        RewardImage.Node.Get<Group>()!.Alpha = 1;
        MakeRoom();
    }

    /// <summary>The first present leads to the offer; the others say what they are.</summary>
    public override void ItemClicked()
    {
        if (!Popup.Record.IsPaid && Phase.PhaseID == SeasonPassItemEntity.FreePhaseID)
            Popup.GoldPassActivateClicked();
        else if (Popup.Record.IsPaid || IsChest)
            base.ItemClicked();
        else
            Say(Phase.PhaseID < Popup.ReachedPhase ? "season_pass_dialogue_goldpass" : "season_pass_dialogue_negative");
    }

    public async Task Unlock()
    {
        await PhaseLock.PlayOnce("open");
        Effects.Play("CounterStars", PhaseLock.Node.WorldPosition);
    }
}
