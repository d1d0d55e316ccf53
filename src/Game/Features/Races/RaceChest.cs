namespace RibbonRoom;

/// <summary>A chest or trophy at the goal. A tap shows its contents.</summary>
public sealed class RaceChest : Component
{
    public Button ChestButton = null!;
    public Picture ChestImage = null!;
    public TooltipPanel RewardBubbleParent = null!;
    public Layout RewardsLayout = null!;

    /// <summary>The position of the racer who has won the chest.</summary>
    public Node WinnerPosition = null!;

    /// <summary>Shown in place of a trophy that was taken.</summary>
    public Node? TakenMarker;

    /// <param name="reward">The contents of the chest.</param>
    /// <param name="isTaken">True if a racer already had the chest when the player last opened the popup.</param>
    public void Initialize(IReward? reward, bool isTaken)
    {
        ChestImage.Node.SetActive(!isTaken);
        ChestButton.Interactable = !isTaken;
        TakenMarker?.SetActive(isTaken);
        reward.GetValidEntries().CreateRewardViews(RewardsLayout.Node);
    }

    public void OnClicked() => RewardBubbleParent.Toggle(ChestButton.Node);

    /// <summary>Fades the trophy as its winner approaches.</summary>
    public void FadeChestByFraction(float fraction)
    {
        DisableAndCloseBubble();
        ChestImage.Alpha = 1 - fraction;
    }

    /// <summary>Shows the flag in place of the trophy, once the winner has arrived.</summary>
    public void ShowTakenMarker()
    {
        if (TakenMarker == null)
            return;
        TakenMarker.SetActive(true);
        AnimationLoop.GetByName("PopIn").StartAnimation(TakenMarker);
        SoundEffects.Play(SoundController.Sounds.ChestPlace);
    }

    /// <summary>Moves the chest onto its winner, where it stays.</summary>
    public void JumpOntoWinner(Node winner, float height)
    {
        DisableAndCloseBubble();
        var chest = ChestImage.Node;
        chest.SetParent(winner);
        _ = chest.ScaleTo(0.62f, 0.45f);
        _ = chest.JumpLocal(new(0, height), 170, 1, 0.45f);
        SoundEffects.Play(SoundController.Sounds.ChestJump);
    }

    /// <summary>Disables the button of a chest that is gone, and closes its tooltip.</summary>
    private void DisableAndCloseBubble()
    {
        ChestButton.Interactable = false;
        RewardBubbleParent.Close();
    }
}
