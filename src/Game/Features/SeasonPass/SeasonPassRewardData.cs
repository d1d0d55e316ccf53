namespace VevazAzovaz.TimedFeatures;

/// <summary>One line in a list of several rewards: a kind of thing and how many there are of it.</summary>
public class SeasonPassRewardData
{
    /// <summary>That of the first reward that held the thing.</summary>
    public int Id;

    public List<SeasonPassItem> Items = [];
    public List<SeasonPassBooster> Boosters = [];
    public List<SeasonPassUnlimitedEnergy> UnlimitedEnergies = [];

    public IEnumerable<IReward> ToRewards() =>
        [
            .. Items.Select(item => item.ToReward()),
            .. Boosters.Select(booster => new GameBoosterReward { Id = booster.Id, Quantity = booster.Quantity }),
            .. UnlimitedEnergies.Select(energy => new GameUnlimitedEnergyReward { Level = energy.Level }),
        ];
}

/// <summary>Items or currency of a line.</summary>
public class SeasonPassItem(EndlessTreasureItem source)
{
    public int SetId = source.SetId;
    public int Level = source.Level;
    public int Quantity = source.Quantity;
    public bool ForceAsItem = source.ForceAsItem;

    public IReward ToReward() =>
        new EndlessTreasureItem
        {
            SetId = SetId,
            Level = Level,
            Quantity = Quantity,
            ForceAsItem = ForceAsItem,
        }.ToReward();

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
