namespace RibbonRoom;

// Taps on the dream's spawners are counted until one of them brings a star.
public sealed partial class GalacticDreamHandler : ISpawnedCurrencyHandler
{
    public List<int> EligibleSpawnerSetIds { get; } = extraConfig.SpawnerList ?? [];

    /// <summary>A star that is still waiting when the event ends would make taps free for good.</summary>
    public bool IsCurrencyReadyForSpawn() => IsActive && ExtraEntity.IsCurrencyReadyForSpawn;

    public void SetCurrencyReadyForSpawn(bool isReady) => ExtraEntity.IsCurrencyReadyForSpawn = isReady;

    public int GetCurrencySpawnLevel() => ExtraEntity.CurrencySpawnLevel;

    public void SetCurrencySpawnLevel(int level) => ExtraEntity.CurrencySpawnLevel = Math.Max(1, level);

    /// <summary>The table counts taps, not energy. Past its end the count begins anew.</summary>
    public void OnSpawnerTapped(SpawnerTap tap)
    {
        if (!tap.HasSpentEnergy || !IsActive)
            return;
        if (extraConfig.GalacticDreamCurrencySpawnProbabilityConfigList is not { Count: > 0 } table)
            return;
        SetCurrencyReadyForSpawn(false);
        SetCurrencySpawnLevel(1);
        ExtraEntity.SpawnerEnergyConsumeAmount += tap.EnergyCost;
        ExtraEntity.SpawnerTapCount++;
        if (ExtraEntity.SpawnerTapCount < table[0].EnergyConsumeAmount)
            return;
        var row = table.Find(row => row.EnergyConsumeAmount == ExtraEntity.SpawnerTapCount);
        if (row != null && Rng.NextFloat > row.Probability)
            return;
        if (row != null)
        {
            SetCurrencySpawnLevel(PickStarLevel((float)ExtraEntity.SpawnerEnergyConsumeAmount / ExtraEntity.SpawnerTapCount));
            SetCurrencyReadyForSpawn(true);
        }
        ExtraEntity.SpawnerEnergyConsumeAmount = ExtraEntity.SpawnerTapCount = 0;
    }

    /// <summary>Twice the energy for each tap makes a star of one level more. What lies between two levels mostly gives the closer one.</summary>
    private int PickStarLevel(float energyPerTap)
    {
        var exact = (float)Math.Log2(energyPerTap) + 1;
        var (low, high) = ((int)MathF.Floor(exact), (int)MathF.Ceiling(exact));
        var (closest, farthest) = exact - low < high - exact ? (low, high) : (high, low);
        return Rng.NextFloat <= GetMasterFeatureHandler().EnergyMultiplierHandler.GetCurrencyClosestLevelProbability() ? closest : farthest;
    }
}
