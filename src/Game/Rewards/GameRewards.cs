/*
 * Turns configured rewards into the flat RewardEntry records that the rest of the game reads.
 * Simple rewards (items, currencies, boosters, energy, event currency) each give one entry in
 * Parts, built by a RewardEntry factory and then given a Place from Sorting. Composite rewards
 * pass their lists to RewardReader.In, which gathers the entries of the children. Chests and boxes
 * differ: a chest can be read open or closed, while a box is one item entry that carries its
 * possible contents along.
 */
namespace RibbonRoom;

/// <summary>A reward made of others.</summary>
public class GameMainReward : IReward
{
    public List<GameItemReward>? Items { get; set; }
    public List<GameCollectableReward>? Collectables { get; set; }
    public List<GameBoosterReward>? Boosters { get; set; }
    public GameUnlimitedEnergyReward? UnlimitedEnergy { get; set; }
    public GameRecurringEventCurrencyReward? EventCurrencyReward { get; set; }
    /// <summary>
    /// A GameSupReward has no such list of its own, so blocks nest only one level deep. It has no
    /// chests or boxes either; those can only be configured here.
    /// </summary>
    public List<GameSupReward>? SupRewards { get; set; }
    public List<GameRangeBasedChestReward>? RangeBasedChests { get; set; }
    public List<GameRewardBoxReward>? RewardBoxItems { get; set; }
    public GameRewardType RewardType => GameRewardType.MainReward;

    /// <summary>
    /// Lists that are not configured stay null, and the two single rewards are wrapped in lists
    /// whose one element may be null, so RewardReader.In has to cope with both. Chests go in
    /// through Closed, so a main reward with one chest of three items yields one chest entry and
    /// not three item entries.
    /// </summary>
    public IEnumerable<RewardEntry> Parts() =>
        RewardReader.In(
            Items,
            Collectables,
            Boosters,
            [UnlimitedEnergy],
            [EventCurrencyReward],
            SupRewards,
            RangeBasedChests?.Select(chest => chest.Closed()),
            RewardBoxItems
        );
}

/// <summary>A further block of a <see cref="GameMainReward"/>.</summary>
public class GameSupReward : IReward
{
    public List<GameItemReward>? Items { get; set; }
    public List<GameCollectableReward>? Collectables { get; set; }
    public List<GameBoosterReward>? Boosters { get; set; }
    public GameUnlimitedEnergyReward? UnlimitedEnergy { get; set; }
    public GameRecurringEventCurrencyReward? EventCurrencyReward { get; set; }
    /// <summary>
    /// The same type as GameMainReward reports, so RewardType alone can't tell a block from the
    /// reward that contains it.
    /// </summary>
    public GameRewardType RewardType => GameRewardType.MainReward;

    public IEnumerable<RewardEntry> Parts() => RewardReader.In(Items, Collectables, Boosters, [UnlimitedEnergy], [EventCurrencyReward]);
}

/// <summary>Items for the won-items area.</summary>
public class GameItemReward : IReward
{
    public string SetIDLevel { get; set; } = "";
    public int Quantity { get; set; } = 1;
    public int Sorting { get; set; }
    public List<GameQuantityWeight>? QuantityWeightList { get; set; }
    public GameRewardType RewardType => GameRewardType.Item;

    /// <summary>
    /// Among receives the fixed quantity's entry together with the weighted amounts, which are null
    /// when none are configured. The with expression applies to the result of Among, so Place is
    /// set last and on a copy.
    /// </summary>
    public IEnumerable<RewardEntry> Parts() => [RewardEntry.Item(this.ToItemInfo(), Quantity).Among(QuantityWeightList) with { Place = Sorting }];
}

/// <summary>A currency; its id is a <see cref="CollectableType"/>.</summary>
public class GameCollectableReward : IReward
{
    public int Id { get; set; }
    public int Quantity { get; set; } = 1;
    public int Sorting { get; set; }
    public List<GameQuantityWeight>? QuantityWeightList { get; set; }
    public GameRewardType RewardType => GameRewardType.Collectable;

    /// <summary>
    /// Id goes through as a plain number and is not checked here, so an id outside CollectableType
    /// still produces an entry.
    /// </summary>
    public IEnumerable<RewardEntry> Parts() => [RewardEntry.Currency(Id, Quantity).Among(QuantityWeightList) with { Place = Sorting }];
}

/// <summary>Boosters; the id is a <see cref="BoosterType"/>.</summary>
public class GameBoosterReward : IReward
{
    public int Id { get; set; }
    public int Quantity { get; set; } = 1;
    public int Sorting { get; set; }
    public List<GameQuantityWeight>? QuantityWeightList { get; set; }
    public GameRewardType RewardType => GameRewardType.Booster;

    public IEnumerable<RewardEntry> Parts() => [RewardEntry.Booster(Id, Quantity).Among(QuantityWeightList) with { Place = Sorting }];
}

/// <summary>A time of unlimited energy.</summary>
public class GameUnlimitedEnergyReward : IReward
{
    public int Level { get; set; }
    public long Seconds { get; set; }
    public int Sorting { get; set; }
    public GameRewardType RewardType => GameRewardType.UnlimitedEnergy;

    /// <summary>
    /// DurationMs works out the length in milliseconds and the entry takes seconds, hence the
    /// division: 90000 ms becomes 90. Neither Level nor Seconds is read here directly, so a change
    /// to how they combine belongs in DurationMs.
    /// </summary>
    public IEnumerable<RewardEntry> Parts() => [RewardEntry.UnlimitedEnergy(this.DurationMs() / 1000) with { Place = Sorting }];
}

/// <summary>The currency of the event that is running.</summary>
public class GameRecurringEventCurrencyReward : IReward
{
    public int Quantity { get; set; } = 1;
    public int Sorting { get; set; }
    public GameRewardType RewardType => GameRewardType.RecurringEventCurrency;

    /// <summary>
    /// The configuration holds only an amount, so the entry is made without a picture.
    /// </summary>
    public IEnumerable<RewardEntry> Parts() => [RewardEntry.EventCurrency(Quantity, picture: null) with { Place = Sorting }];
}

/// <summary>A chest that pays its contents at once.</summary>
public class GameRangeBasedChestReward : IReward
{
    public int ID { get; set; }
    public int Sorting { get; set; }
    public List<GameItemReward>? Items { get; set; }
    public List<GameCollectableReward>? Collectables { get; set; }
    public List<GameBoosterReward>? Boosters { get; set; }
    public List<GameQuantityWeight>? QuantityWeightList { get; set; }
    public GameRewardType RewardType => GameRewardType.RangeBasedChest;

    /// <summary>Alone it is open; among the parts of a larger reward it is one of them.</summary>
    public IEnumerable<RewardEntry> Parts() => RewardReader.In(Items, Collectables, Boosters);

    /// <summary>
    /// Wraps the contents in a single chest entry. Place is that of the chest among its neighbours;
    /// the Sorting values of the contents stay on the entries inside it.
    /// </summary>
    public RewardEntry Closed() => RewardEntry.Chest(ID, Parts()) with { Place = Sorting };
}

/// <summary>A box for the board. Its lists only say what it may give there.</summary>
public class GameRewardBoxReward : IReward
{
    public string SetIDLevel { get; set; } = "";
    public int Quantity { get; set; } = 1;
    public List<GameQuantityWeight>? QuantityWeightList { get; set; }
    public List<GameItemReward>? Items { get; set; }
    public List<GameCollectableReward>? Collectables { get; set; }
    public List<GameBoosterReward>? Boosters { get; set; }
    public GameRewardType RewardType => GameRewardType.RewardBox;

    /// <summary>
    /// Yields one entry, the box as a board item, with Quantity counting boxes and not contents.
    /// What the lists hold goes into Contents, so it is not returned as entries beside the box. No
    /// Place is set, because a box has no Sorting.
    /// </summary>
    public IEnumerable<RewardEntry> Parts() =>
        [
            RewardEntry.Item(StringUtils.ParseSetIDAndLevelItemInfo(SetIDLevel), Quantity).Among(QuantityWeightList) with
            {
                Contents = [.. RewardReader.In(Items, Collectables, Boosters)],
            },
        ];
}
