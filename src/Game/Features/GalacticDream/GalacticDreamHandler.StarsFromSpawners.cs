namespace RibbonRoom;

// Counts taps on the event's spawners until one of them gives a star.
public sealed partial class GalacticDreamHandler : IEventWithSpawnedCurrency
{
    public List<int> ItemSetIdsOfSpawnersWithCountedTaps { get; } = extraConfig.SpawnerList ?? [];

    /// <summary>False after the end of the event. Otherwise, a waiting star would make all further taps free.</summary>
    public bool IsCurrencyReadyToSpawn() => IsActive && SavedGalacticDream.IsCurrencyReadyForSpawn;

    public void SetCurrencyReadyToSpawn(bool isReady) => SavedGalacticDream.IsCurrencyReadyForSpawn = isReady;

    public int GetLevelOfNextCurrencyItem() => SavedGalacticDream.CurrencySpawnLevel;

    public void SetNextCurrencyItemLevel(int level) => SavedGalacticDream.CurrencySpawnLevel = Math.Max(1, level);

    /// <summary>
    /// Counts the tap, and decides at random whether the next tap gives a star. The chance depends on the number of taps, which the config
    /// calls EnergyConsumeAmount.
    /// </summary>
    public void OnSpawnerTapped(SpawnerTap tap)
    {
        if (!tap.HasSpentEnergy || !IsActive)
            return;
        var chances = extraConfig.GalacticDreamCurrencySpawnProbabilityConfigList;
        if (chances == null || chances.Count == 0)
            return;

        CancelStarReadyToSpawn();
        CountSpawnerTap(tap.EnergyCost);
        var tapCount = SavedGalacticDream.SpawnerTapCount;
        var isBeforeFirstChance = tapCount < GetTapNumber(chances[0]);
        if (isBeforeFirstChance)
            return;
        var chance = chances.Find(row => GetTapNumber(row) == tapCount);
        if (chance == null)
        {
            ResetSpawnerTapCount();
            return;
        }
        var isStarDrawn = Rng.NextFloat <= chance.Probability;
        if (isStarDrawn)
        {
            PrepareStarForNextTap();
            ResetSpawnerTapCount();
        }

        static int GetTapNumber(EventItemDropChance chance) => chance.EnergyConsumeAmount;
    }

    private void PrepareStarForNextTap()
    {
        var energyPerTap = (float)SavedGalacticDream.SpawnerEnergyConsumeAmount / SavedGalacticDream.SpawnerTapCount;
        SetNextCurrencyItemLevel(PickStarLevel(energyPerTap));
        SetCurrencyReadyToSpawn(true);
    }

    private void CancelStarReadyToSpawn()
    {
        SetCurrencyReadyToSpawn(false);
        SetNextCurrencyItemLevel(1);
    }

    private void CountSpawnerTap(int energyCost)
    {
        SavedGalacticDream.SpawnerEnergyConsumeAmount += energyCost;
        SavedGalacticDream.SpawnerTapCount++;
    }

    private void ResetSpawnerTapCount()
    {
        SavedGalacticDream.SpawnerEnergyConsumeAmount = 0;
        SavedGalacticDream.SpawnerTapCount = 0;
    }

    /// <summary>
    /// Returns the level of the star. Each level needs twice as much energy per tap. Between two levels, the closer one is more likely.
    /// </summary>
    private int PickStarLevel(float energyPerTap)
    {
        var exactLevel = (float)Math.Log2(energyPerTap) + 1;
        var lowerLevel = (int)MathF.Floor(exactLevel);
        var upperLevel = (int)MathF.Ceiling(exactLevel);
        var isLowerCloser = exactLevel - lowerLevel < upperLevel - exactLevel;
        var closerLevel = isLowerCloser ? lowerLevel : upperLevel;
        var fartherLevel = isLowerCloser ? upperLevel : lowerLevel;
        var chanceOfCloserLevel = CurrentGame.EnergyMultiplier.GetChanceToRoundCurrencyItemToNearestLevel();
        return Rng.NextFloat <= chanceOfCloserLevel ? closerLevel : fartherLevel;
    }
}
