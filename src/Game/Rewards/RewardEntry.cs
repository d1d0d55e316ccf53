namespace RibbonRoom;

/// <summary>One kind of thing, and how many of it: what is shown, paid, celebrated and flown.</summary>
/// <param name="Id">The number of the currency or booster, or the item's set.</param>
/// <param name="Amount">Of unlimited energy the seconds.</param>
public sealed partial record RewardEntry(GameRewardType Kind, int Id, int Level, int Amount) : IReward
{
    /// <summary>Where the amount is drawn: the chance of each. It is paid by this table, and shown as a range.</summary>
    public IReadOnlyList<GameQuantityWeight>? Odds { get; init; }

    /// <summary>Among the others; equal places keep the order of their record.</summary>
    public int Place { get; init; }

    /// <summary>Of a chest, what it pays; of a box for the board, what may come out of it there.</summary>
    public IReadOnlyList<RewardEntry>? Contents { get; init; }

    /// <summary>Its own, unless the place that shows it has another.</summary>
    public Sprite? Picture
    {
        get =>
            field
            ?? Kind switch
            {
                GameRewardType.Collectable => CounterCurrency.Of(Id)?.Sprite,
                GameRewardType.Booster => RewardDataExtension.GetBoosterSprite(Id),
                GameRewardType.Item => RewardDataExtension.GetItemSprite(Id, Level),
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
                _ when Odds is [var first, .., var last] && first.Amount != last.Amount => $"{first.Amount}-{last.Amount}",
                GameRewardType.Collectable => $"{Amount}",
                GameRewardType.UnlimitedEnergy => AnimationHelper.GetDisplayStringFromSeconds(Amount, setDays: false).Trim(),
                _ => Amount > 1 ? $"x{Amount}" : "",
            };
        init;
    }

    public string Name =>
        Kind switch
        {
            GameRewardType.Collectable => LocalizedTexts.Find($"key_itemsetid{Id}")
                ?? CurrentGame.ShownBoardData.EventData?.Text($"key_itemsetid{Id}")
                ?? "",
            GameRewardType.Booster => CurrentGame.MainBoard.GetBoosterItemData(Id)?.GetLocalizedName() ?? "",
            GameRewardType.Item => Localizer.Instance.GetLocalizedBoardItemSting(
                CurrentGame.MainBoard.GetExactItemData(CurrentGame.Chains.GetActiveIDFromSetID(Id), Level)
            ),
            GameRewardType.UnlimitedEnergy => Localizer.Text("key_reward_unlimitedenergy"),
            _ => "",
        };

    public static RewardEntry Currency(int id, int amount) => new(GameRewardType.Collectable, id, 1, amount);

    public static RewardEntry Booster(int id, int amount) => new(GameRewardType.Booster, id, 0, amount);

    public static RewardEntry Item(int setID, int level, int amount) => new(GameRewardType.Item, setID, level, amount);

    public static RewardEntry Item(ItemInfo item, int amount) => Item(item.SetID, item.Level, amount);

    /// <summary>What an event counts for itself. It has the picture, and pays it.</summary>
    public static RewardEntry EventCurrency(int amount, Sprite? picture) =>
        new(GameRewardType.RecurringEventCurrency, 0, 0, amount) { Picture = picture };

    public static RewardEntry UnlimitedEnergy(long seconds) => new(GameRewardType.UnlimitedEnergy, 0, 0, (int)seconds);

    /// <summary>It pays all that it holds.</summary>
    public static RewardEntry Chest(int id, IEnumerable<RewardEntry> contents) =>
        new(GameRewardType.RangeBasedChest, id, 0, 1) { Contents = [.. contents] };

    /// <summary>Something of a feature's own, which is only shown.</summary>
    public static RewardEntry Keepsake(Sprite? picture) => new(GameRewardType.None, 0, 0, 1) { Picture = picture };

    public IEnumerable<RewardEntry> Parts() => [this];
}
