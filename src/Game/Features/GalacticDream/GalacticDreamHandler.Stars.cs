namespace RibbonRoom;

// Taps on the dream's spawners are counted until one of them brings a star.
public sealed partial class GalacticDreamHandler : ISpawnerEnergyConsumeHandler
{
    public List<int> SpawnerList { get; } = extraConfig.SpawnerList ?? [];

    /// <summary>A star that is still waiting when the event ends would make taps free for good.</summary>
    public bool IsCurrencyReadyForSpawn() => IsActive && Extra.IsCurrencyReadyForSpawn;

    public void SetCurrencyReadyForSpawn(bool isReady) => Extra.IsCurrencyReadyForSpawn = isReady;

    public int GetCurrencySpawnLevel() => Extra.CurrencySpawnLevel;

    public void SetCurrencySpawnLevel(int level) => Extra.CurrencySpawnLevel = Math.Max(1, level);

    /// <summary>The table counts taps, not energy. Past its end the count begins anew.</summary>
    public void OnEnergyConsumed(EnergyConsumeResult energyConsumeResult)
    {
        if (!energyConsumeResult.SpawnerUsedEnergy || !IsActive)
            return;
        if (extraConfig.GalacticDreamCurrencySpawnProbabilityConfigList is not { Count: > 0 } table)
            return;
        SetCurrencyReadyForSpawn(false);
        SetCurrencySpawnLevel(1);
        Extra.SpawnerEnergyConsumeAmount += energyConsumeResult.EnergyConsumeAmount;
        Extra.SpawnerTapCount++;
        if (Extra.SpawnerTapCount < table[0].EnergyConsumeAmount)
            return;
        var row = table.Find(row => row.EnergyConsumeAmount == Extra.SpawnerTapCount);
        if (row != null && Rng.Value > row.Probability)
            return;
        if (row != null)
        {
            SetCurrencySpawnLevel(DrawLevel((float)Extra.SpawnerEnergyConsumeAmount / Extra.SpawnerTapCount));
            SetCurrencyReadyForSpawn(true);
        }
        Extra.SpawnerEnergyConsumeAmount = Extra.SpawnerTapCount = 0;
    }

    /// <summary>Twice the energy for each tap makes a star of one level more. What lies between two levels mostly gives the closer one.</summary>
    private int DrawLevel(float energyPerTap)
    {
        var exact = (float)Math.Log2(energyPerTap) + 1;
        var (low, high) = ((int)MathF.Floor(exact), (int)MathF.Ceiling(exact));
        var (closest, farthest) = exact - low < high - exact ? (low, high) : (high, low);
        return Rng.Value <= GetMasterFeatureHandler().EnergyMultiplierHandler.GetCurrencyClosestLevelProbability() ? closest : farthest;
    }
}
