namespace VevazAzovaz.TimedFeatures;

/// <summary>The season's rewards as the rest of the game knows rewards.</summary>
public static class SeasonRewards
{
    private static readonly HashSet<int> Currencies = [(int)CollectableType.Energy, (int)CollectableType.Gem, (int)CollectableType.Coin];

    public static IEnumerable<IReward> PartsOf(EndlessTreasureOfferData reward) =>
        [
            .. (reward.Items ?? []).Select(item => Item(item.SetId, item.Level, item.Quantity, item.ForceAsItem)),
            .. (reward.Boosters ?? []).Select(booster => Booster(booster.Id, booster.Quantity)),
            .. reward.UnlimitedEnergy is { Level: > 0 } energy
                ? [new GameUnlimitedEnergyReward { Level = energy.Level }]
                : Array.Empty<IReward>(),
        ];

    public static IEnumerable<IReward> PartsOf(SeasonPassRewardData reward) =>
        [
            .. reward.Items.Select(item => Item(item.SetId, item.Level, item.Quantity, item.ForceAsItem)),
            .. reward.Boosters.Select(booster => Booster(booster.Id, booster.Quantity)),
            .. reward.UnlimitedEnergies.Select(energy => new GameUnlimitedEnergyReward { Level = energy.Level }),
        ];

    public static RewardFace FaceOf(IReward part) =>
        part switch
        {
            GameCollectableReward currency => RewardFace.Currency((CollectableType)currency.Id, currency.Quantity),
            GameBoosterReward booster => RewardFace.Booster(booster.Id, booster.Quantity),
            GameItemReward item when item.ToItemInfo() is var kind => RewardFace.Item(kind.SetID, kind.Level, item.Quantity),
            GameUnlimitedEnergyReward energy => RewardFace.UnlimitedEnergy(energy.DurationMs() / 1000),
            _ => default,
        };

    /// <summary>As the bubble of a chest lists it.</summary>
    public static BaseRewardImage.UIInfo InfoOf(IReward part) =>
        FaceOf(part) is var face ? new() { SpriteAsset = face.Sprite, AmountString = face.Caption } : default;

    /// <summary>Several payments that are shown as one.</summary>
    public static Payment Join(IEnumerable<Payment> payments) =>
        new(RewardsShowAreaRaiser.PackEpisodeRewards([.. payments.SelectMany(payment => payment.Rewards)]));

    private static IReward Item(int setID, int level, int quantity, bool isForBoard) =>
        Currencies.Contains(setID) && !isForBoard
            ? new GameCollectableReward { Id = setID, Quantity = quantity }
            : new GameItemReward { SetIDLevel = $"{setID}_{level}", Quantity = Math.Max(quantity, 1) };

    private static GameBoosterReward Booster(int id, int quantity) => new() { Id = id, Quantity = quantity };
}

/// <summary>One line in a list of several rewards: a kind of thing and how many there are of it.</summary>
public class SeasonPassRewardData
{
    /// <summary>That of the first reward that held the thing.</summary>
    public int Id;

    public List<SeasonPassItem> Items = [];
    public List<SeasonPassBooster> Boosters = [];
    public List<SeasonPassUnlimitedEnergy> UnlimitedEnergies = [];
}

/// <summary>Items or currency of a line.</summary>
public class SeasonPassItem(EndlessTreasureItem source)
{
    public int SetId = source.SetId;
    public int Level = source.Level;
    public int Quantity = source.Quantity;
    public bool ForceAsItem = source.ForceAsItem;

    public bool IsLike(EndlessTreasureItem item) => (SetId, Level) == (item.SetId, item.Level);
}

/// <summary>Boosters of a line.</summary>
public class SeasonPassBooster(EndlessTreasureBooster source)
{
    public int Id = source.Id;
    public int Quantity = source.Quantity;
}

/// <summary>A time of unlimited energy.</summary>
public class SeasonPassUnlimitedEnergy
{
    public int Level;
}
