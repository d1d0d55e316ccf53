/*
 * Gathers rewards into one list per kind and a single total of unlimited energy. Add takes a mixed
 * sequence and passes each reward to the method for its type, which raises the quantity of a
 * matching entry or appends a new one. ToList then joins the kinds into one list.
 */
namespace VevazAzovaz.RewardFx;

/// <summary>The rewards of one episode by kind; equal rewards are added up and keep the place of the first.</summary>
public sealed class EpisodeRewardData
{
    public int Episode;
    public List<CurrencyEpisodeReward> CurrencyRewards = [];
    public List<GameplayBoosterEpisodeReward> GameplayBoosterRewards = [];
    public List<ItemEpisodeReward> ItemEpisodeRewards = [];
    /// <summary>
    /// Starts at zero seconds, so AddUnlimitedEnergy can add without a null check.
    /// </summary>
    public UnlimitedEnergyReward UnlimitedEnergyReward = new();

    public void AddCurrency(int id, int quantity)
    {
        if (CurrencyRewards.Find(reward => reward.Id == id) is { } known)
            known.Quantity += quantity;
        else
            CurrencyRewards.Add(new(id, quantity));
    }

    public void AddBooster(int id, int quantity)
    {
        if (GameplayBoosterRewards.Find(reward => reward.Id == id) is { } known)
            known.Quantity += quantity;
        else
            GameplayBoosterRewards.Add(new(id, quantity));
    }

    public void AddItem(int id, int level, int quantity)
    {
        // Id and level must both match: adding (7, 1, 2), (7, 2, 1) and (7, 1, 3) leaves (7, 1, 5)
        // and (7, 2, 1).
        if (ItemEpisodeRewards.Find(reward => reward.Id == id && reward.Level == level) is { } known)
            known.Quantity += quantity;
        else
            ItemEpisodeRewards.Add(new(id, level, quantity));
    }

    public void Add(IEnumerable<IEpisodeReward> rewards)
    {
        foreach (var reward in rewards)
        {
            // A reward of a type without a case, such as an IPicturedReward, adds nothing.
            switch (reward)
            {
                case CurrencyEpisodeReward currency:
                    AddCurrency(currency.Id, currency.Quantity);
                    break;
                case GameplayBoosterEpisodeReward booster:
                    AddBooster(booster.Id, booster.Quantity);
                    break;
                case ItemEpisodeReward item:
                    AddItem(item.Id, item.Level, item.Quantity);
                    break;
                case UnlimitedEnergyReward energy:
                    AddUnlimitedEnergy(energy.Seconds);
                    break;
            }
        }
    }

    public void AddUnlimitedEnergy(long seconds) => UnlimitedEnergyReward.Seconds += seconds;

    /// <summary>In the order a chest gives them: unlimited energy, currencies, boosters, items.</summary>
    public List<IEpisodeReward> ToList()
    {
        // The list is new but holds the same reward objects, so later additions to them show in
        // lists already returned.
        List<IEpisodeReward> rewards = [.. CurrencyRewards, .. GameplayBoosterRewards, .. ItemEpisodeRewards];
        if (UnlimitedEnergyReward.Seconds > 0)
            rewards.Insert(0, UnlimitedEnergyReward);
        return rewards;
    }
}
