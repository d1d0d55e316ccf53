/*
 * Turns rewards as they are written in configs into RewardEntry objects. Every class implements
 * IReward: RewardType tells the kind, and GetAllRewards builds the entries from the current
 * property values, so nothing is cached between calls. The simple types return a single entry made
 * by a RewardEntry factory method. The types that hold lists hand them to
 * RewardListExtensions.CombineRewardsWithoutValidation, and chests and boxes then wrap the
 * combined entries as the contents of one entry.
 */
namespace RibbonRoom;

/// <summary>A reward that consists of other rewards.</summary>
public class CombinedReward : IReward
{
    public List<ConfiguredItemReward>? Items { get; set; }
    public List<ConfiguredCurrencyReward>? Collectables { get; set; }
    public List<ConfiguredBoosterReward>? Boosters { get; set; }
    public ConfiguredUnlimitedEnergyReward? UnlimitedEnergy { get; set; }
    public ConfiguredRecurringEventCurrencyReward? EventCurrencyReward { get; set; }
    public List<RewardGroupInCombinedReward>? SupRewards { get; set; }
    public List<InstantChestReward>? RangeBasedChests { get; set; }
    public List<ConfiguredRewardBox>? RewardBoxItems { get; set; }
    public RewardKind RewardType => RewardKind.MainReward;

    /// <summary>
    /// Lists that the config leaves out are passed on as null. The two single rewards are wrapped
    /// in one-element arrays to fit among the lists, so such an array holds null if the reward is
    /// missing. Chests are converted with ToRewardEntry first, which keeps each of them as one
    /// entry instead of spilling its contents into the result.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards() =>
        RewardListExtensions.CombineRewardsWithoutValidation(
            Items,
            Collectables,
            Boosters,
            [UnlimitedEnergy],
            [EventCurrencyReward],
            SupRewards,
            RangeBasedChests?.Select(chest => chest.ToRewardEntry()),
            RewardBoxItems
        );
}

/// <summary>An additional group of rewards in a <see cref="CombinedReward"/>.</summary>
public class RewardGroupInCombinedReward : IReward
{
    public List<ConfiguredItemReward>? Items { get; set; }
    public List<ConfiguredCurrencyReward>? Collectables { get; set; }
    public List<ConfiguredBoosterReward>? Boosters { get; set; }
    public ConfiguredUnlimitedEnergyReward? UnlimitedEnergy { get; set; }
    public ConfiguredRecurringEventCurrencyReward? EventCurrencyReward { get; set; }
    /// <summary>
    /// The same kind as CombinedReward, so RewardType alone cannot tell a group from the reward
    /// that holds it.
    /// </summary>
    public RewardKind RewardType => RewardKind.MainReward;

    /// <summary>
    /// A group has no groups, chests or boxes of its own, so the nesting ends at this level.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards() =>
        RewardListExtensions.CombineRewardsWithoutValidation(Items, Collectables, Boosters, [UnlimitedEnergy], [EventCurrencyReward]);
}

public class ConfiguredItemReward : IReward
{
    public string SetIDLevel { get; set; } = "";
    /// <summary>
    /// A config that omits the quantity grants one item.
    /// </summary>
    public int Quantity { get; set; } = 1;
    public int Sorting { get; set; }
    public List<RewardAmountWeight>? QuantityWeightList { get; set; }
    public RewardKind RewardType => RewardKind.Item;

    /// <summary>
    /// The sort order is set last, on the copy that already carries the amount weights. The item
    /// itself comes from SetIDLevel through ToItemInfo.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards() =>
        [RewardEntry.CreateForItem(this.ToItemInfo(), Quantity).CopyWithAmountWeights(QuantityWeightList) with { SortOrder = Sorting }];
}

/// <summary>A currency reward. Its id is a <see cref="CollectableType"/>.</summary>
public class ConfiguredCurrencyReward : IReward
{
    public int Id { get; set; }
    public int Quantity { get; set; } = 1;
    public int Sorting { get; set; }
    public List<RewardAmountWeight>? QuantityWeightList { get; set; }
    public RewardKind RewardType => RewardKind.Collectable;

    /// <summary>
    /// Id is passed as a plain number, so a new currency needs a matching CollectableType value and
    /// no change here.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards() =>
        [RewardEntry.CreateForCurrency(Id, Quantity).CopyWithAmountWeights(QuantityWeightList) with { SortOrder = Sorting }];
}

/// <summary>A booster reward. Its id is a <see cref="BoosterType"/>.</summary>
public class ConfiguredBoosterReward : IReward
{
    public int Id { get; set; }
    public int Quantity { get; set; } = 1;
    public int Sorting { get; set; }
    public List<RewardAmountWeight>? QuantityWeightList { get; set; }
    public RewardKind RewardType => RewardKind.Booster;

    public IEnumerable<RewardEntry> GetAllRewards() =>
        [RewardEntry.CreateForBooster(Id, Quantity).CopyWithAmountWeights(QuantityWeightList) with { SortOrder = Sorting }];
}

/// <summary>Unlimited energy for a period of time.</summary>
public class ConfiguredUnlimitedEnergyReward : IReward
{
    public int Level { get; set; }
    public long Seconds { get; set; }
    public int Sorting { get; set; }
    public RewardKind RewardType => RewardKind.UnlimitedEnergy;

    /// <summary>
    /// The factory takes seconds, while the duration is in milliseconds, hence the division: 90,000
    /// ms becomes 90.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards() =>
        [RewardEntry.CreateForUnlimitedEnergy(this.GetDurationMs() / 1000) with { SortOrder = Sorting }];
}

/// <summary>The currency of the active recurring event.</summary>
public class ConfiguredRecurringEventCurrencyReward : IReward
{
    public int Quantity { get; set; } = 1;
    public int Sorting { get; set; }
    public RewardKind RewardType => RewardKind.RecurringEventCurrency;

    /// <summary>
    /// There are no amount weights for this kind, so the entry is built from the fixed Quantity
    /// alone.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards() =>
        [RewardEntry.CreateForEventCurrency(Quantity, sprite: null) with { SortOrder = Sorting }];
}

/// <summary>A chest that grants its contents at once.</summary>
public class InstantChestReward : IReward
{
    public int ID { get; set; }
    public int Sorting { get; set; }
    public List<ConfiguredItemReward>? Items { get; set; }
    public List<ConfiguredCurrencyReward>? Collectables { get; set; }
    public List<ConfiguredBoosterReward>? Boosters { get; set; }
    public List<RewardAmountWeight>? QuantityWeightList { get; set; }
    public RewardKind RewardType => RewardKind.RangeBasedChest;

    /// <summary>
    /// Returns the contents of the chest, not the chest itself. If the chest is part of a larger reward, <see cref="ToRewardEntry"/> is
    /// used instead.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards() => RewardListExtensions.CombineRewardsWithoutValidation(Items, Collectables, Boosters);

    /// <summary>
    /// Wraps the contents in one entry that carries the chest's ID and sort order. Both are lost if
    /// GetAllRewards is called directly, because it returns only what is inside.
    /// </summary>
    public RewardEntry ToRewardEntry() => RewardEntry.CreateForChest(ID, GetAllRewards()) with { SortOrder = Sorting };
}

/// <summary>A reward box that the player gets as an item on the board.</summary>
public class ConfiguredRewardBox : IReward
{
    public string SetIDLevel { get; set; } = "";
    public int Quantity { get; set; } = 1;
    public List<RewardAmountWeight>? QuantityWeightList { get; set; }
    public List<ConfiguredItemReward>? Items { get; set; }
    public List<ConfiguredCurrencyReward>? Collectables { get; set; }
    public List<ConfiguredBoosterReward>? Boosters { get; set; }
    public RewardKind RewardType => RewardKind.RewardBox;

    /// <summary>
    /// However many rewards the three lists hold, the result is one entry: the board item parsed
    /// from SetIDLevel, with the rewards attached as ChestContents. The spread builds that
    /// collection right away, so later changes to the lists do not add to it. A box has no Sorting
    /// property, so SortOrder is not set here.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards() =>
        [
            RewardEntry.CreateForItem(ItemKeyConverter.ParseItemInfo(SetIDLevel), Quantity).CopyWithAmountWeights(QuantityWeightList) with
            {
                ChestContents = [.. RewardListExtensions.CombineRewardsWithoutValidation(Items, Collectables, Boosters)],
            },
        ];
}
