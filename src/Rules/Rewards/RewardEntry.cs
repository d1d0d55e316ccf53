namespace RibbonRoom;

/// <summary>One kind of reward and its amount. Used to show, grant and animate rewards.</summary>
/// <param name="Id">The id of the currency or booster. For an item, the id of its set.</param>
/// <param name="Amount">The amount, or the seconds of unlimited energy.</param>
public sealed partial record RewardEntry(RewardKind Kind, int Id, int ItemLevel, int Amount) : IReward
{
    /// <summary>The chance of each amount, if the amount is random. Such a reward is shown as a range.</summary>
    public IReadOnlyList<RewardAmountWeight>? AmountWeights { get; init; }

    /// <summary>
    /// The reward's position when several rewards are shown. Rewards with the same sort order keep their configured order.
    /// </summary>
    public int SortOrder { get; init; }

    /// <summary>The contents that a chest grants, or that a box on the board can contain.</summary>
    public IReadOnlyList<RewardEntry>? ChestContents { get; init; }

    /// <summary>The sprite that was set, or else the default sprite of the reward.</summary>
    public Sprite? Sprite
    {
        get =>
            field
            ?? Kind switch
            {
                RewardKind.Collectable => CurrencyKind.FindById(Id)?.Sprite,
                RewardKind.Booster => RewardExtensions.GetBoosterSprite(Id),
                RewardKind.Item => RewardExtensions.GetItemSprite(Id, ItemLevel),
                RewardKind.UnlimitedEnergy => Sprite.Get("energy-unlimited"),
                RewardKind.RangeBasedChest => Sprite.Get("chest-closed"),
                _ => null,
            };
        init;
    }

    /// <summary>
    /// The amount as text: "50" for a currency, "x3" for other rewards, empty for a single one, and "2-5" for a random amount.
    /// </summary>
    public string AmountText
    {
        get =>
            field
            ?? Kind switch
            {
                _ when AmountWeights is [var first, .., var last] && first.Amount != last.Amount =>
                    $"{NumberFormatter.Format(first.Amount)}-{NumberFormatter.Format(last.Amount)}",
                RewardKind.Collectable => NumberFormatter.Format(Amount),
                RewardKind.UnlimitedEnergy => TimeFormatter.GetTwoUnitDurationText(Amount, showsDays: false),
                _ => Amount > 1 ? $"x{Amount}" : "",
            };
        init;
    }

    public string Name =>
        Kind switch
        {
            RewardKind.Collectable => (Amount == 1 ? LocalizedTexts.Find($"key_itemsetid{Id}_single") : null)
                ?? LocalizedTexts.Find($"key_itemsetid{Id}")
                ?? CurrentGame.ShownBoardData.EventData?.GetText($"key_itemsetid{Id}")
                ?? "",
            RewardKind.Booster => CurrentGame.MainBoardData.GetBoosterData(Id)?.GetLocalizedName() ?? "",
            RewardKind.Item => Localizer.Instance.GetItemName(
                CurrentGame.MainBoardData.GetItemData(CurrentGame.ItemChains.GetSetIdInCurrentChainVersion(Id), ItemLevel)
            ),
            RewardKind.UnlimitedEnergy => Localizer.GetText("key_reward_unlimitedenergy"),
            _ => "",
        };

    public static RewardEntry CreateForCurrency(int id, int amount) => new(RewardKind.Collectable, id, 1, amount);

    public static RewardEntry CreateForBooster(int id, int amount) => new(RewardKind.Booster, id, 0, amount);

    public static RewardEntry CreateForItem(int itemSetId, int level, int amount) => new(RewardKind.Item, itemSetId, level, amount);

    public static RewardEntry CreateForItem(ItemInfo item, int amount) => CreateForItem(item.SetID, item.Level, amount);

    /// <summary>Creates a reward in the currency of a recurring event. Only the event itself can grant it.</summary>
    public static RewardEntry CreateForEventCurrency(int amount, Sprite? sprite) =>
        new(RewardKind.RecurringEventCurrency, 0, 0, amount) { Sprite = sprite };

    public static RewardEntry CreateForUnlimitedEnergy(long seconds) => new(RewardKind.UnlimitedEnergy, 0, 0, (int)seconds);

    /// <summary>Creates a chest that grants all of its contents.</summary>
    public static RewardEntry CreateForChest(int id, IEnumerable<RewardEntry> contents) =>
        new(RewardKind.RangeBasedChest, id, 0, 1) { ChestContents = [.. contents] };

    /// <summary>Creates an entry that is only shown and never granted.</summary>
    public static RewardEntry CreateForDisplayOnly(Sprite? sprite) => new(RewardKind.None, 0, 0, 1) { Sprite = sprite };

    public IEnumerable<RewardEntry> GetAllRewards() => [this];
}

/// <summary>
/// A configuration or save object that contains rewards. <see cref="RewardListExtensions.GetValidRewards(IReward?, BoardData?)"/> returns
/// what the player gets.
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
