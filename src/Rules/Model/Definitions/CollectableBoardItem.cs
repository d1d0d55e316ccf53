namespace RibbonRoom;

/// <summary>An item that contains a currency and lies on the board until it is collected.</summary>
public class CollectableBoardItem : BoardItemData
{
    public CollectableType collectableType;
    public int rewardAmount;
    public int animatedAmount;

    /// <summary>The counters to which currencies can fly.</summary>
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

    /// <summary>How many pieces fly to the counter when the item is collected.</summary>
    public int AnimatedAmount => ConfigWithAmountOverrides is { AnimatedAmount: not 0 } tuned ? tuned.AnimatedAmount : animatedAmount;

    private CollectablesConfig.CollectableItemConfig? ConfigWithAmountOverrides =>
        CurrencyItemRules.Instance.FindCollectableConfig(SetID, Level);

    public int GetRewardAmount() => ConfigWithAmountOverrides is { RewardAmount: not 0 } tuned ? tuned.RewardAmount : rewardAmount;
}
