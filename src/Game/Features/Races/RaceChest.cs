namespace RibbonRoom;

/// <summary>A prize at the goal. A tap tells what is in it.</summary>
public sealed class RaceChest : Component
{
    public Button Button = null!;
    public Picture ChestImage = null!;
    public TapBubble RewardBubbleParent = null!;
    public Layout Rewards = null!;

    /// <summary>Where a racer stands that has reached it.</summary>
    public Node Landing = null!;

    /// <summary>Stands where a trophy was taken.</summary>
    public Node? Flag;

    /// <param name="reward">What is in it.</param>
    /// <param name="isTaken">Somebody had it already when the player last looked.</param>
    public void Initialize(IReward? reward, bool isTaken)
    {
        ChestImage.Node.SetActive(!isTaken);
        Button.Interactable = !isTaken;
        Flag?.SetActive(isTaken);
        reward.Read().ShowIn(Rewards.Node);
    }

    public void OnClicked() => RewardBubbleParent.Toggle(Button.Node);

    /// <summary>It fades away before its winner.</summary>
    public void GiveWay(float share)
    {
        Close();
        ChestImage.Alpha = 1 - share;
    }

    /// <summary>The winner has arrived.</summary>
    public void PlantFlag()
    {
        if (Flag == null)
            return;
        Flag.SetActive(true);
        AnimationLoop.Named("PopIn").StartAnim(Flag);
        SoundRaiser.Raise(SoundController.Sounds.ChestPlace);
    }

    /// <summary>It leaps onto its winner, and stays with her.</summary>
    public void LeapOnto(Node winner, float height)
    {
        Close();
        var chest = ChestImage.Node;
        chest.SetParent(winner);
        _ = chest.ScaleTo(0.62f, 0.45f);
        _ = chest.JumpLocal(new(0, height), 170, 1, 0.45f);
        SoundRaiser.Raise(SoundController.Sounds.ChestJump);
    }

    /// <summary>Nobody can look any more what is in it, and a bubble that is open would hang over nothing.</summary>
    private void Close()
    {
        Button.Interactable = false;
        RewardBubbleParent.Close();
    }
}
