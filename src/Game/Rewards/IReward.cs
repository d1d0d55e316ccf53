namespace RibbonRoom;

/// <summary>A record that holds prizes. <see cref="RewardReader.GetValidEntries(IReward?, BoardData?)"/> tells what the player gets.</summary>
public interface IReward
{
    /// <summary>What is written there, unchecked: it may name things that the game doesn't know.</summary>
    IEnumerable<RewardEntry> GetUncheckedEntries();
}

/// <summary>The kinds of reward.</summary>
public enum GameRewardType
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

/// <summary>One point of the distribution from which an amount is drawn.</summary>
public class GameQuantityWeight
{
    [RequiredContent("the reward can be empty")]
    public int Amount;
    public float Weight;
}
