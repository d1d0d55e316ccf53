/*
 * Adds a lock to the reward tile and changes what a tap does without a pass. An update first lets
 * the base class work out the normal state, and then covers it with a locked look while the popup
 * holds paid rewards back for the unlock animation. PlayUnlockAnimation changes no state, so the
 * tile needs another update after it.
 */
namespace RibbonRoom;

/// <summary>The tile of a reward for pass holders.</summary>
public sealed class SeasonPassPaidRewardTile : SeasonPassRewardTile
{
    public Figure LockFigure = null!;

    protected override bool RequiresPaidPass => true;

    public override void UpdateRewardTile(bool isPhaseCompleted)
    {
        base.UpdateRewardTile(isPhaseCompleted);
        LockFigure.Node.SetActive(!Popup.SavedSeasonProgress.IsPaid || Popup.ArePaidRewardsLockedUntilAnimation);
        if (Popup.ArePaidRewardsLockedUntilAnimation)
            ShowAsLocked();
    }

    private void ShowAsLocked()
    {
        // Has to be cleared before UpdateRewardOffset, which reads it to choose the reward's
        // height.
        IsRewardClaimable = false;
        CheckMarkImage.SetActive(false);
        ClaimButton.Node.SetActive(false);
        GlowNode.SetActive(false);
        RewardImage.Node.GetComponent<Group>()!.Alpha = 1;
        UpdateRewardOffset();
    }

    /// <summary>Without a pass, a tap on the first reward opens the offer of the pass.</summary>
    public override void OnRewardClicked()
    {
        bool hasPass = Popup.SavedSeasonProgress.IsPaid;
        if (hasPass)
        {
            base.OnRewardClicked();
            return;
        }
        bool isFreePhase = TrackPhase.PhaseID == SavedSeasonEntity.FreePhaseId;
        if (isFreePhase)
            Popup.OnPassOfferClicked();
        else if (IsRewardShownAsChest)
            base.OnRewardClicked();
        else
        {
            // With 5 as the shown phase, phase 4 is completed and lacks only the pass, while phase
            // 5 still has to be completed.
            bool isOnlyPassMissing = TrackPhase.PhaseID < Popup.ShownPhaseNumber;
            ShowHintText(isOnlyPassMissing ? "season_pass_dialogue_goldpass" : "season_pass_dialogue_negative");
        }
    }

    public async Task PlayUnlockAnimation()
    {
        await LockFigure.PlayClipToEnd("open");
        VisualEffects.Play("CounterStars", LockFigure.Node.WorldPosition);
    }
}
