namespace RibbonRoom;

/// <summary>A reward for pass holders. Without a pass it is locked.</summary>
public sealed class SeasonPassPaidRewardTile : SeasonPassRewardTile
{
    public Figure LockFigure = null!;

    protected override bool RequiresPaidPass => true;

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

    /// <summary>
    /// Without a pass, a tap on the first reward opens the offer of the pass. The other rewards show their contents or a hint.
    /// </summary>
    public override void OnRewardClicked()
    {
        if (Popup.SavedProgress.IsPaid)
        {
            base.OnRewardClicked();
            return;
        }
        bool isFirstReward = Phase.PhaseID == SeasonPassItemEntity.FreePhaseID;
        if (isFirstReward)
        {
            Popup.OnPassClicked();
            return;
        }
        if (IsChest)
        {
            base.OnRewardClicked();
            return;
        }
        bool isOnlyPassMissing = Phase.PhaseID < Popup.ShownReachedPhase;
        ShowHintText(isOnlyPassMissing ? "season_pass_dialogue_goldpass" : "season_pass_dialogue_negative");
    }

    public async Task PlayUnlockAnimation()
    {
        await LockFigure.PlayClipToEnd("open");
        VisualEffects.Play("CounterStars", LockFigure.Node.WorldPosition);
    }
}
