namespace VevazAzovaz.Rewards;

/// <summary>One kind of thing, and how many of it: what is shown, paid, celebrated and flown.</summary>
/// <param name="Id">The number of the currency or booster, or the item's set.</param>
/// <param name="Amount">Of unlimited energy the seconds.</param>
public sealed record Prize(GameRewardType Kind, int Id, int Level, int Amount)
{
    /// <summary>Its own, unless the place that shows it has another.</summary>
    public Sprite? Picture
    {
        get =>
            field
            ?? Kind switch
            {
                GameRewardType.Collectable => Pocket.Of(Id)?.Sprite,
                GameRewardType.Booster => RewardDataExtension.GetBoosterSprite(Id),
                GameRewardType.Item => RewardDataExtension.GetItemSprite(Id, Level),
                GameRewardType.UnlimitedEnergy => Sprite.Get("energy-unlimited"),
                _ => null,
            };
        init;
    }

    /// <summary>"50" for a currency, "x3" for things, and nothing for a single one.</summary>
    public string Caption
    {
        get =>
            field
            ?? Kind switch
            {
                GameRewardType.Collectable => $"{Amount}",
                GameRewardType.UnlimitedEnergy => AnimationHelper.GetDisplayStringFromSeconds(Amount, false).Trim(),
                _ => Amount > 1 ? $"x{Amount}" : "",
            };
        init;
    }

    public string Name =>
        Kind switch
        {
            GameRewardType.Collectable => Texts.Find($"key_itemsetid{Id}")
                ?? Live.ShownBoardData.EventData?.Text($"key_itemsetid{Id}")
                ?? "",
            GameRewardType.Booster => Live.MainBoard.GetBoosterItemData(Id)?.GetLocalizedName() ?? "",
            GameRewardType.Item => Localizer.Instance.GetLocalizedBoardItemSting(Live.MainBoard.GetBoardItemDataFallback(Id, Level)),
            GameRewardType.UnlimitedEnergy => Localizer.Text("key_reward_unlimitedenergy"),
            _ => "",
        };

    public static Prize Currency(int id, int amount) => new(GameRewardType.Collectable, id, 1, amount);

    public static Prize Booster(int id, int amount) => new(GameRewardType.Booster, id, 0, amount);

    public static Prize Item(int setID, int level, int amount) => new(GameRewardType.Item, setID, level, amount);

    public static Prize UnlimitedEnergy(long seconds) => new(GameRewardType.UnlimitedEnergy, 0, 0, (int)seconds);

    /// <summary>Something of a feature's own, which is only shown.</summary>
    public static Prize Keepsake(Sprite? picture) => new(GameRewardType.None, 0, 0, 1) { Picture = picture };
}

public static class Prizes
{
    /// <summary>Equal things become one, in the place of the first.</summary>
    public static List<Prize> AddUp(this IEnumerable<Prize> prizes) =>
        [
            .. prizes
                .GroupBy(prize => (prize.Kind, prize.Id, prize.Level))
                .Select(same => same.First() with { Amount = same.Sum(prize => prize.Amount) }),
        ];
}
