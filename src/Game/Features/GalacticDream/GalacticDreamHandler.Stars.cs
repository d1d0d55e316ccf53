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
        var chances = extraConfig.GalacticDreamCurrencySpawnProbabilityConfigList;
        if (chances == null || chances.Count == 0)
            return;
        SetCurrencyReadyForSpawn(false);
        SetCurrencySpawnLevel(1);
        ExtraEntity.SpawnerEnergyConsumeAmount += tap.EnergyCost;
        ExtraEntity.SpawnerTapCount++;
        if (ExtraEntity.SpawnerTapCount < chances[0].EnergyConsumeAmount)
            return;
        var chance = chances.Find(row => row.EnergyConsumeAmount == ExtraEntity.SpawnerTapCount);
        if (chance == null)
        {
            ResetTapCount();
            return;
        }
        if (Rng.NextFloat > chance.Probability)
            return;
        SetCurrencySpawnLevel(PickStarLevel((float)ExtraEntity.SpawnerEnergyConsumeAmount / ExtraEntity.SpawnerTapCount));
        SetCurrencyReadyForSpawn(true);
        ResetTapCount();
    }

    private void ResetTapCount()
    {
        ExtraEntity.SpawnerEnergyConsumeAmount = 0;
        ExtraEntity.SpawnerTapCount = 0;
    }

    /// <summary>Twice the energy for each tap makes a star of one level more. What lies between two levels mostly gives the closer one.</summary>
    private int PickStarLevel(float energyPerTap)
    {
        var exactLevel = (float)Math.Log2(energyPerTap) + 1;
        var lowerLevel = (int)MathF.Floor(exactLevel);
        var upperLevel = (int)MathF.Ceiling(exactLevel);
        var isLowerCloser = exactLevel - lowerLevel < upperLevel - exactLevel;
        var closerLevel = isLowerCloser ? lowerLevel : upperLevel;
        var fartherLevel = isLowerCloser ? upperLevel : lowerLevel;
        var chanceOfCloserLevel = GetMasterFeatureHandler().EnergyMultiplierHandler.GetCurrencyClosestLevelProbability();
        return Rng.NextFloat <= chanceOfCloserLevel ? closerLevel : fartherLevel;
    }
}
