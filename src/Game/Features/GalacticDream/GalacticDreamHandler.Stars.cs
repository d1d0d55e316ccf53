namespace RibbonRoom;

// Counts taps on the event's spawners until one of them gives a star.
public sealed partial class GalacticDreamHandler : ISpawnedCurrencyHandler
{
    public List<int> EligibleSpawnerSetIds { get; } = extraConfig.SpawnerList ?? [];

    /// <summary>False after the end of the event. Otherwise, a star that is still waiting would make all further taps free.</summary>
    public bool IsCurrencyReadyForSpawn() => IsActive && ExtraEntity.IsCurrencyReadyForSpawn;

    public void SetCurrencyReadyForSpawn(bool isReady) => ExtraEntity.IsCurrencyReadyForSpawn = isReady;

    public int GetLevelOfSpawnedCurrencyItem() => ExtraEntity.CurrencySpawnLevel;

    public void SetCurrencySpawnLevel(int level) => ExtraEntity.CurrencySpawnLevel = Math.Max(1, level);

    /// <summary>
    /// The chance of a star depends on the number of taps, although the config's name suggests otherwise. After the last row of chances,
    /// the count starts again.
    /// </summary>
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
        var tapCount = ExtraEntity.SpawnerTapCount;
        if (tapCount < GetTapNumber(chances[0]))
            return;
        var chance = chances.Find(row => GetTapNumber(row) == tapCount);
        if (chance == null)
        {
            ResetTapCount();
            return;
        }
        if (Rng.NextFloat > chance.Probability)
            return;

        var energyPerTap = (float)ExtraEntity.SpawnerEnergyConsumeAmount / tapCount;
        SetCurrencySpawnLevel(PickStarLevel(energyPerTap));
        SetCurrencyReadyForSpawn(true);
        ResetTapCount();

        static int GetTapNumber(EnergyDropChance chance) => chance.EnergyConsumeAmount;
    }

    private void ResetTapCount()
    {
        ExtraEntity.SpawnerEnergyConsumeAmount = 0;
        ExtraEntity.SpawnerTapCount = 0;
    }

    /// <summary>
    /// Returns the level of the star. Each level needs twice as much energy per tap as the level before. If the energy is between two
    /// levels, the closer level is more likely.
    /// </summary>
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
