namespace RibbonRoom;

/// <summary>One kind of thing, and how many of it: what is shown, paid, celebrated and flown.</summary>
/// <param name="Id">The number of the currency or booster, or the item's set.</param>
/// <param name="Amount">Of unlimited energy the seconds.</param>
public sealed partial record RewardEntry(GameRewardType Kind, int Id, int Level, int Amount) : IReward
{
    /// <summary>Where the amount is drawn: the chance of each. It is paid by this table, and shown as a range.</summary>
    public IReadOnlyList<GameQuantityWeight>? AmountWeights { get; init; }

    /// <summary>Among the others; equal places keep the order of their record.</summary>
    public int SortOrder { get; init; }

    /// <summary>Of a chest, what it pays; of a box for the board, what may come out of it there.</summary>
    public IReadOnlyList<RewardEntry>? Contents { get; init; }

    /// <summary>Its own, unless the place that shows it has another.</summary>
    public Sprite? Sprite
    {
        get =>
            field
            ?? Kind switch
            {
                GameRewardType.Collectable => CounterCurrency.FindByItemSetId(Id)?.Sprite,
                GameRewardType.Booster => RewardExtensions.GetBoosterSprite(Id),
                GameRewardType.Item => RewardExtensions.GetItemSprite(Id, Level),
                GameRewardType.UnlimitedEnergy => Sprite.Get("energy-unlimited"),
                GameRewardType.RangeBasedChest => Sprite.Get("chest-closed"),
                _ => null,
            };
        init;
    }

    /// <summary>"50" for a currency, "x3" for things, nothing for a single one, and "2-5" where it is drawn.</summary>
    public string Caption
    {
        get =>
            field
            ?? Kind switch
            {
                _ when AmountWeights is [var first, .., var last] && first.Amount != last.Amount => $"{first.Amount}-{last.Amount}",
                GameRewardType.Collectable => $"{Amount}",
                GameRewardType.UnlimitedEnergy => AnimationHelper.FormatDuration(Amount, showDays: false).Trim(),
                _ => Amount > 1 ? $"x{Amount}" : "",
            };
        init;
    }

    public string Name =>
        Kind switch
        {
            GameRewardType.Collectable => LocalizedTexts.Find($"key_itemsetid{Id}")
                ?? CurrentGame.ShownBoardData.EventData?.GetText($"key_itemsetid{Id}")
                ?? "",
            GameRewardType.Booster => CurrentGame.MainBoardData.GetBoosterItemData(Id)?.GetLocalizedName() ?? "",
            GameRewardType.Item => Localizer.Instance.GetItemName(
                CurrentGame.MainBoardData.GetExactItemData(CurrentGame.ItemChains.GetActiveLinkSetID(Id), Level)
            ),
            GameRewardType.UnlimitedEnergy => Localizer.GetText("key_reward_unlimitedenergy"),
            _ => "",
        };

    public static RewardEntry CreateCurrency(int id, int amount) => new(GameRewardType.Collectable, id, 1, amount);

    public static RewardEntry CreateBooster(int id, int amount) => new(GameRewardType.Booster, id, 0, amount);

    public static RewardEntry CreateItem(int setID, int level, int amount) => new(GameRewardType.Item, setID, level, amount);

    public static RewardEntry CreateItem(ItemInfo item, int amount) => CreateItem(item.SetID, item.Level, amount);

    /// <summary>What an event counts for itself. It has the picture, and pays it.</summary>
    public static RewardEntry CreateEventCurrency(int amount, Sprite? picture) =>
        new(GameRewardType.RecurringEventCurrency, 0, 0, amount) { Sprite = picture };

    public static RewardEntry CreateUnlimitedEnergy(long seconds) => new(GameRewardType.UnlimitedEnergy, 0, 0, (int)seconds);

    /// <summary>It pays all that it holds.</summary>
    public static RewardEntry CreateChest(int id, IEnumerable<RewardEntry> contents) =>
        new(GameRewardType.RangeBasedChest, id, 0, 1) { Contents = [.. contents] };

    /// <summary>Something of a feature's own, which is only shown.</summary>
    public static RewardEntry CreateDisplayOnly(Sprite? picture) => new(GameRewardType.None, 0, 0, 1) { Sprite = picture };

    public IEnumerable<RewardEntry> GetUncheckedEntries() => [this];
}
