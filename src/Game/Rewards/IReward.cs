namespace RibbonRoom;

/// <summary>
/// A configuration or save object that contains rewards. <see cref="RewardListExtensions.GetValidRewards(IReward?, BoardData?)"/> returns what the
/// player gets.
/// </summary>
public interface IReward
{
    /// <summary>Returns the configured rewards without checks. They may contain ids that the game does not know.</summary>
    IEnumerable<RewardEntry> GetAllRewards();
}

public enum RewardKind
{
    None,
    MainReward,
    Item,
    Collectable,
    Booster,
    UnlimitedEnergy,
    RecurringEventCurrency,
    RangeBasedChest,
    RewardBox,
}

/// <summary>A possible amount of a random reward, and its weight.</summary>
public class RewardAmountWeight
{
    [RequiredContent("the reward can be empty")]
    public int Amount;
    public float Weight;
}
