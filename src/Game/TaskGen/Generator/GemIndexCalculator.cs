namespace VevazAzovaz.TaskGen;

/// <summary>Knows the price in gems of an item for a player who holds nothing.</summary>
public interface INominalGemIndexProvider
{
    float GetNominalGemIndex(int setId, int level);
}

/// <summary>The arithmetic of merging: an item is worth two of the level below.</summary>
public static class GemIndexCalculator
{
    /// <summary>How many items of level 1 merge into one of this level.</summary>
    public static long GetItemDezovValue(int level) => level < 1 ? 0 : 1L << (level - 1);

    /// <summary>The energy that one item costs at a spawner which gives its set by this chance.</summary>
    public static float CalculateTaskEnergy(float probability, int itemLevel) =>
        probability <= 0 ? float.MaxValue : 1 / probability * GetItemDezovValue(itemLevel);

    public static float CalculateSpawnerTap(float taskEnergy, float energyMultiplier) =>
        energyMultiplier <= 0 ? taskEnergy : taskEnergy / energyMultiplier;

    /// <summary>In gems: the energy, and the share of the spawner's charges that the taps use up.</summary>
    /// <param name="energyGemValue">The gems for 100 energy.</param>
    public static float CalculateGemIndex(
        float taskEnergy,
        float energyGemValue,
        float spawnerTap,
        float spawnerGem,
        float spawnerCapacity
    ) => taskEnergy * energyGemValue / 100 + (spawnerCapacity > 0 ? spawnerTap * spawnerGem / spawnerCapacity : 0);

    public static float CalculateGemIndex(float nominalItemEnergy, float energyGemValue, float spawnerGem, float spawnerCapacity) =>
        CalculateGemIndex(nominalItemEnergy, energyGemValue, nominalItemEnergy, spawnerGem, spawnerCapacity);

    public static float CalculateNominalGemIndex(
        int itemLevel,
        float spawnProbability,
        float energyGemValue,
        float spawnerGem,
        float spawnerCapacity
    ) => CalculateGemIndex(CalculateTaskEnergy(spawnProbability, itemLevel), energyGemValue, spawnerGem, spawnerCapacity);

    /// <summary>0 for what the spawner doesn't give.</summary>
    public static float CalculateNominalGemIndexFromSpawner(
        int targetSetId,
        int targetLevel,
        BoardItemSpawnerData? spawnerData,
        float energyGemValue
    )
    {
        if (spawnerData?.GetConfigAdaptor() is not { } spawner)
            return 0;
        var brought = CalculateSumOfItemProbability(spawner.GetSpawnedItems(), targetSetId);
        return brought <= 0
            ? 0
            : CalculateGemIndex(
                CalculateNominalItemEnergy(brought, targetLevel),
                energyGemValue,
                spawner.GetGemSkipAmount(),
                spawner.GetBigCapacity()
            );
    }

    /// <summary>What one spawn brings of a set on average, counted in items of level 1.</summary>
    public static float CalculateSumOfItemProbability(List<SpawnedItem>? spawnedItems, int targetSetId) =>
        spawnedItems
            ?.Where(entry =>
                entry is { itemData: not null, Probability: > 0 } && entry.ToItemInfo().GetActiveItemInfo().SetID == targetSetId
            )
            .Sum(entry => entry.Probability * GetItemDezovValue(entry.itemData.Level))
        ?? 0;

    public static float CalculateNominalItemEnergy(float sumOfItemProbability, int targetLevel) =>
        CalculateTapsForAmount(GetItemDezovValue(targetLevel), sumOfItemProbability);

    public static float CalculateTapsForAmount(float totalAmount, float weightedAverageEnergy) =>
        weightedAverageEnergy <= 0 ? float.MaxValue : totalAmount / weightedAverageEnergy;
}
