namespace RibbonRoom;

/// <summary>A present for pass holders. Without a pass a lock hangs on it, and a tap leads to the offer.</summary>
public sealed class SeasonPassPaidRewardTile : SeasonPassRewardTile
{
    public Figure LockFigure = null!;

    protected override bool NeedsPass => true;

    public override void Refresh(bool isReached)
    {
        base.Refresh(isReached);
        LockFigure.Node.SetActive(!Popup.SavedProgress.IsPaid || Popup.ArePaidRewardsLocked);
        if (!Popup.ArePaidRewardsLocked)
            return;
        IsClaimable = false;
        CheckMarkImage.SetActive(false);
        ClaimButton.Node.SetActive(false);
        Glow.SetActive(false);
        RewardImage.Node.GetComponent<Group>()!.Alpha = 1;
        UpdateRewardOffset();
    }

    /// <summary>The first present leads to the offer; the others say what they are.</summary>
    public override void OnRewardClicked()
    {
        if (!Popup.SavedProgress.IsPaid && Phase.PhaseID == SeasonPassItemEntity.FreePhaseID)
            Popup.OnPassClicked();
        else if (Popup.SavedProgress.IsPaid || IsChest)
            base.OnRewardClicked();
        else
            ShowHintText(Phase.PhaseID < Popup.ShownReachedPhase ? "season_pass_dialogue_goldpass" : "season_pass_dialogue_negative");
    }

    public async Task PlayUnlockAnimation()
    {
        await LockFigure.PlayClipToEnd("open");
        Effects.Play("CounterStars", LockFigure.Node.WorldPosition);
    }
}
