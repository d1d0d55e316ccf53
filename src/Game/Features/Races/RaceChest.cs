namespace RibbonRoom;

/// <summary>A prize at the goal. A tap tells what is in it.</summary>
public sealed class RaceChest : Component
{
    public Button Button = null!;
    public Picture ChestImage = null!;
    public TooltipPanel RewardBubbleParent = null!;
    public Layout RewardsLayout = null!;

    /// <summary>Where a racer stands that has reached it.</summary>
    public Node WinnerPosition = null!;

    /// <summary>Stands where a trophy was taken.</summary>
    public Node? TakenFlag;

    /// <param name="reward">What is in it.</param>
    /// <param name="isTaken">Somebody had it already when the player last looked.</param>
    public void Initialize(IReward? reward, bool isTaken)
    {
        ChestImage.Node.SetActive(!isTaken);
        Button.Interactable = !isTaken;
        TakenFlag?.SetActive(isTaken);
        reward.GetValidEntries().CreateRewardViews(RewardsLayout.Node);
    }

    public void OnClicked() => RewardBubbleParent.Toggle(Button.Node);

    /// <summary>It fades away before its winner.</summary>
    public void FadeOut(float fraction)
    {
        DisableAndCloseBubble();
        ChestImage.Alpha = 1 - fraction;
    }

    /// <summary>The winner has arrived.</summary>
    public void ShowTakenFlag()
    {
        if (TakenFlag == null)
            return;
        TakenFlag.SetActive(true);
        AnimationLoop.Named("PopIn").StartAnimation(TakenFlag);
        SoundEffects.Play(SoundController.Sounds.ChestPlace);
    }

    /// <summary>It leaps onto its winner, and stays with her.</summary>
    public void JumpOntoWinner(Node winner, float height)
    {
        DisableAndCloseBubble();
        var chest = ChestImage.Node;
        chest.SetParent(winner);
        _ = chest.ScaleTo(0.62f, 0.45f);
        _ = chest.JumpLocal(new(0, height), 170, 1, 0.45f);
        SoundEffects.Play(SoundController.Sounds.ChestJump);
    }

    /// <summary>Nobody can look any more what is in it, and a bubble that is open would hang over nothing.</summary>
    private void DisableAndCloseBubble()
    {
        Button.Interactable = false;
        RewardBubbleParent.Close();
    }
}
