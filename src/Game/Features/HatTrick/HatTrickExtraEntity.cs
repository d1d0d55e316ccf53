namespace RibbonRoom;

/// <summary>
/// The saved data that only Hat Trick has. In the data that all events have, the step is the level, and the progress is the energy in the
/// bar.
/// </summary>
public class HatTrickExtraEntity
{
    /// <summary>How often the bar was filled in the current round.</summary>
    public int RewardIndex;

    /// <summary>The indexes of the opened hats of the level.</summary>
    public List<int> PickedHats = [];

    /// <summary>The number of completed rounds.</summary>
    public int CycleCount;

    /// <summary>The indexes of the level's side rewards that were already found.</summary>
    public List<int> PickedSideRewards = [];

    /// <summary>The grand prize, as it was when the player joined the event.</summary>
    public RecurringEventStepData? GrandReward;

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
