namespace RibbonRoom;

/// <summary>A piece of a currency that lies on the board until it is collected.</summary>
public class BoardItemCollectable : BoardItemData
{
    public CollectableType collectableType;
    public int rewardAmount;
    public int animatedAmount;

    /// <summary>The counter that a collectable flies to. Outside it is called <c>CounterKind</c>, as the currencies have the same name.</summary>
    public enum CollectableType
    {
        Gem,
        Coin,
        Energy,
        SeasonPoint,
        RecurringEvent,
        BoardEventPoint,
        XP,
    }

    /// <summary>How many pieces fly when it is collected.</summary>
    public int AnimatedAmount => BalanceOverride is { AnimatedAmount: not 0 } tuned ? tuned.AnimatedAmount : animatedAmount;

    private BalanceCollectableConfigModel.BalanceCollectableItemModel? BalanceOverride =>
        CollectableManager.Instance.FindCollectableConfig(SetID, Level);

    public int GetRewardAmount() => BalanceOverride is { RewardAmount: not 0 } tuned ? tuned.RewardAmount : rewardAmount;
}
