/*
 * Translates the game's different reward types into one small value that views can draw. The two
 * Of overloads match on the reward's type and pass its numbers to the factory methods, which look
 * up the sprite and build the caption and size key. NameOf separately finds the localized name of
 * an episode reward.
 */
namespace VevazAzovaz.RewardFx;

/// <summary>What stands for a reward on screen: its picture, the caption under it, and the key of its size.</summary>
public readonly record struct RewardFace(Sprite? Sprite, string Caption, string SizeKey = "default")
{
    /// <summary>
    /// Currency amounts carry no "x", and a single one has no caption: 50 shows as "50", 1 as
    /// nothing.
    /// </summary>
    public static RewardFace Currency(Pocket pocket, int quantity) =>
        new(pocket.Sprite, quantity > 1 ? $"{quantity}" : "", $"currency_{pocket.Currency.ToString().ToLowerInvariant()}");

    public static RewardFace Booster(int id, int quantity) => new(MasterController.Instance?.GetBoosterSprite(id), Times(quantity));

    /// <summary>
    /// Each level of a set has its own size key: set 12 at level 3 gives "12_3". Boosters keep the
    /// shared "default" key.
    /// </summary>
    public static RewardFace Item(int setId, int level, int quantity) =>
        new(MasterController.Instance?.GetBoardItemSprite(setId, level), Times(quantity), $"{setId}_{level}");

    public static RewardFace UnlimitedEnergy(long seconds) =>
        new(Sprite.Get("energy-unlimited"), AnimationHelper.GetDisplayStringFromSeconds(seconds, false).Trim(), "unlimited");

    /// <summary>
    /// Null means there is nothing to show. A currency whose id has no Pocket fails its guard and
    /// falls through to the later cases, so it too ends as null unless it brings its own picture.
    /// </summary>
    public static RewardFace? Of(IEpisodeReward? reward) =>
        reward switch
        {
            CurrencyEpisodeReward currency when Pocket.Of(currency.Id) is { } pocket => Currency(pocket, currency.Quantity),
            GameplayBoosterEpisodeReward booster => Booster(booster.Id, booster.Quantity),
            ItemEpisodeReward item => Item(item.Id, item.Level, item.Quantity),
            UnlimitedEnergyReward unlimited => UnlimitedEnergy(unlimited.Seconds),
            IPicturedReward pictured => new(pictured.Picture, ""),
            _ => null,
        };

    /// <summary>
    /// An unknown type gives the struct's default value, not null. Its Sprite, Caption and SizeKey
    /// are all null, because the constructor's "default" key is not applied.
    /// </summary>
    public static RewardFace Of(IReward reward) =>
        reward switch
        {
            GameCollectableReward currency => Currency((CollectableType)currency.Id, currency.Quantity),
            GameBoosterReward booster => Booster(booster.Id, booster.Quantity),
            GameItemReward item when item.ToItemInfo() is var kind => Item(kind.SetID, kind.Level, item.Quantity),
            GameUnlimitedEnergyReward energy => UnlimitedEnergy(energy.DurationMs() / 1000),
            _ => default,
        };

    /// <summary>As the bubble of a chest lists it.</summary>
    public BaseRewardImage.UIInfo ToTile() => new() { SpriteAsset = Sprite, AmountString = Caption };

    /// <summary>
    /// Currency names are sought in the general texts first, then in those of the shown board's
    /// event. Whatever has no name yields an empty string.
    /// </summary>
    public static string NameOf(IEpisodeReward reward) =>
        reward switch
        {
            CurrencyEpisodeReward currency => Texts.Find($"key_itemsetid{currency.Id}")
                ?? Live.ShownBoardData.EventData?.Text($"key_itemsetid{currency.Id}")
                ?? "",
            GameplayBoosterEpisodeReward booster => Live.MainBoard.GetBoosterItemData(booster.Id)?.GetLocalizedName() ?? "",
            ItemEpisodeReward item => Localizer.Instance.GetLocalizedBoardItemSting(
                Live.MainBoard.GetBoardItemDataFallback(item.Id, item.Level)
            ),
            UnlimitedEnergyReward => Localizer.Text("key_reward_unlimitedenergy"),
            _ => "",
        };

    /// <summary>
    /// Gives "x3" for 3, and an empty string for 1 or less.
    /// </summary>
    private static string Times(int quantity) => quantity > 1 ? $"x{quantity}" : "";
}
