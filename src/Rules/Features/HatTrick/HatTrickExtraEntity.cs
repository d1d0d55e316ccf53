namespace RibbonRoom;

/// <summary>
/// The saved data that only the Hat Trick event needs. The level and the energy in the bar are saved in the fields that every event has:
/// step and progress.
/// </summary>
public class HatTrickExtraEntity
{
    /// <summary>How often the energy bar was filled in the current round.</summary>
    public int RewardIndex;

    /// <summary>The indexes of the opened hats of the level.</summary>
    public List<int> PickedHats = [];

    /// <summary>The number of completed rounds. A round ends with the last level of hats.</summary>
    public int CycleCount;

    /// <summary>The indexes of the level's side rewards that were already found.</summary>
    public List<int> PickedSideRewards = [];

    /// <summary>The grand prize, as it was when the player joined the event.</summary>
    public RecurringEventStepData? GrandReward;

    public void ClearOpenedHatsAndFoundRewards()
    {
        PickedHats.Clear();
        PickedSideRewards.Clear();
    }

    public void EndRoundOfAllLevels()
    {
        RewardIndex = 0;
        CycleCount++;
    }
}
