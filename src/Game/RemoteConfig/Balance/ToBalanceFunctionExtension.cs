/*
 * Copies spawner and chest configurations into new balance records and turns each item definition
 * back into its text. Both config overloads pass their items to the list overload, and the chest
 * overload then has WithNumbers fill in the members of the base record. Because items without a
 * definition are dropped, a converted list can be shorter than its source.
 */
namespace VevazAzovaz.RemoteConfig;

/// <summary>Writes the values authored in item definitions as balance records, for tools that produce or check a balance.</summary>
public static class ToBalanceFunctionExtension
{
    /// <summary>
    /// The configuration's own name isn't read from it, so the caller has to pass the text for
    /// SetIDLevel if the record is to be found by it.
    /// </summary>
    public static BalanceSpawnerConfigModelItem ToBalance(this SpawnerConfig config, string name = "") =>
        new()
        {
            SetIDLevel = name,
            UsesEnergy = config.UsesEnergy,
            SmallCapacity = config.SmallCapacity,
            BigCapacity = config.BigCapacity,
            ChargeTime = config.ChargeTime,
            GemSkipAmount = config.GemSkipAmount,
            GemDecreaseCount = config.GemDecreaseCount,
            RewardedCapacity = config.RewardedCapacity,
            SpawnedItems = config.SpawnedItems.ToBalance(),
            TutorialItems = config.TutorialItems.ToBalance(),
            SpawnerStartState = config.SpawnerStartState,
            SpawnerSkippedState = config.SpawnerSkippedState,
        };

    public static BalanceChestConfigModelItem ToBalance(this ChestSpawnerConfig config, string name = "") =>
        WithNumbers(new BalanceChestConfigModelItem { SetIDLevel = name, SpawnedItems = config.SpawnedItems.ToBalance() }, config);

    /// <summary>Entries without a definition are left out with a warning.</summary>
    public static List<BalanceSpawnItemModelItem> ToBalance(this List<SpawnedItem> items)
    {
        var models = new List<BalanceSpawnItemModelItem>();
        foreach (var item in items)
        {
            // A missing definition and one whose text is "0_0" are treated alike: both are logged
            // and skipped, so that no record names an item that can't be resolved.
            var name = item.itemData?.GetStringValue() ?? "0_0";
            if (name == "0_0")
                LogManager.LogWarning($"Spawner Vesk Initialize Error: {name} boardItemData not found");
            else
                models.Add(
                    new()
                    {
                        SetIDLevel = name,
                        Probability = item.Probability,
                        IsLocked = item.IsLocked,
                        Reward = item.Reward,
                    }
                );
        }
        return models;
    }

    /// <summary>
    /// Fills the model it is given and returns that same object. The type parameter keeps the
    /// concrete record type, so the caller needs no cast.
    /// </summary>
    private static T WithNumbers<T>(T model, ChestSpawnerConfig config)
        where T : BalanceChestModelBase
    {
        model.UsesEnergy = config.UsesEnergy;
        model.Capacity = config.Capacity;
        model.ChargeTime = config.ChargeTime;
        model.GemSkipAmount = config.GemSkipAmount;
        model.GemDecreaseCount = config.GemDecreaseCount;
        model.NonProbabilistic = config.NonProbabilistic;
        return model;
    }
}
