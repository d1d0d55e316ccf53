namespace RibbonRoom;

/// <summary>A chest or trophy at the goal. A tap shows its contents.</summary>
public sealed class RaceChest : Component
{
    public Button ChestButton = null!;
    public Picture ChestImage = null!;
    public TooltipPanel RewardTooltip = null!;
    public Layout RewardsLayout = null!;

    /// <summary>The place where the winner of the chest is shown.</summary>
    public Node WinnerPosition = null!;

    /// <summary>Shown in place of a trophy that was taken.</summary>
    public Node? ChestTakenMarker;

    /// <param name="isWon">True if a racer already had the chest when the player last opened the popup.</param>
    public void Initialize(IReward? reward, bool isWon)
    {
        ChestImage.Node.SetActive(!isWon);
        ChestButton.Interactable = !isWon;
        ChestTakenMarker?.SetActive(isWon);
        reward.GetValidRewards().CreateRewardViews(RewardsLayout.Node);
    }

    public void OnClicked() => RewardTooltip.OpenOrClose(ChestButton.Node);

    /// <summary>Fades the trophy as its winner approaches.</summary>
    public void FadeOutChest(float fadeFraction)
    {
        DisableChestAndCloseTooltip();
        ChestImage.Alpha = 1 - fadeFraction;
    }

    /// <summary>Shows the marker in place of the trophy, once the winner has arrived.</summary>
    public void ShowTakenMarker()
    {
        if (ChestTakenMarker == null)
            return;
        ChestTakenMarker.SetActive(true);
        AnimationPreset.GetByName("PopIn").StartAnimation(ChestTakenMarker);
        SoundEffects.Play(SoundController.Sounds.ChestPlace);
    }

    /// <summary>Moves the chest onto its winner, where it stays.</summary>
    public void MoveChestOntoWinner(Node winner, float jumpHeight)
    {
        DisableChestAndCloseTooltip();
        var chest = ChestImage.Node;
        chest.SetParent(winner);
        _ = chest.ScaleTo(0.62f, 0.45f);
        _ = chest.JumpLocal(new(0, jumpHeight), 170, 1, 0.45f);
        SoundEffects.Play(SoundController.Sounds.ChestJump);
    }

    /// <summary>Disables the button of a chest that is gone, and closes its tooltip.</summary>
    private void DisableChestAndCloseTooltip()
    {
        ChestButton.Interactable = false;
        RewardTooltip.Close();
    }
}
