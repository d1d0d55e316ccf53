namespace RibbonRoom;

/// <summary>What Hat Trick saves beside the common record, in which the step is the level of hats and the progress the energy in the bar.</summary>
public class HatTrickExtraEntity
{
    /// <summary>How often the bar was filled in this round.</summary>
    public int RewardIndex;

    /// <summary>The opened hats of the level.</summary>
    public List<int> PickedHats = [];

    /// <summary>The rounds that are over.</summary>
    public int CycleCount;

    /// <summary>The level's side prizes that were found already.</summary>
    public List<int> PickedSideRewards = [];

    /// <summary>The grand prize as it was when the player joined.</summary>
    public RecurringRewardData? GrandReward;

    public void ClearPickedHats()
    {
        PickedHats.Clear();
        PickedSideRewards.Clear();
    }

    public void MoveToNextCycle()
    {
        RewardIndex = 0;
        CycleCount++;
    }
}
