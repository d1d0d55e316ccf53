namespace VevazAzovaz.RemoteConfig;

/// <summary>Writes the values authored in item definitions as balance records, for tools that produce or check a balance.</summary>
public static class ToBalanceFunctionExtension
{
    public static BalanceSpawnerConfigModelItem ToBalance(this BoardItemSpawnerData data) =>
        data.SpawnerConfig.ToBalance(data.GetStringValue());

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

    public static BalanceChestConfigModelItem ToBalance(this BoardItemChestSpawner data) =>
        data.SpawnerConfig.ToBalance(data.GetStringValue());

    public static BalanceChestConfigModelItem ToBalance(this ChestSpawnerConfig config, string name = "") =>
        WithNumbers(new BalanceChestConfigModelItem { SetIDLevel = name, SpawnedItems = config.SpawnedItems.ToBalance() }, config);

    public static BalanceLevelBasedChestSpawnerConfigModelItem ToBalance(this LevelBasedChestSpawner data)
    {
        var model = new BalanceLevelBasedChestSpawnerConfigModelItem
        {
            SetIDLevel = data.GetStringValue(),
            LevelBasedChestSpawnList = data.LevelBasedSpawnerConfig.LevelBasedChestSpawnList.ConvertAll(
                spawn => new BalanceLevelBasedChestSpawn
                {
                    LevelThreshold = spawn.LevelThreshold,
                    SpawnedItems = spawn.SpawnedItems.ToBalance(),
                }
            ),
        };
        return WithNumbers(model, data.SpawnerConfig);
    }

    public static BalancePickBoxConfigModelItem ToBalance(this BoardItemPickBox data) =>
        new()
        {
            SetIDLevel = data.GetStringValue(),
            LevelBuckets =
            [
                new()
                {
                    SpawnedItems1 = data.SpawnedItems1.ToBalance(),
                    SpawnedItems2 = data.SpawnedItems2.ToBalance(),
                    SpawnedItems3 = data.SpawnedItems3.ToBalance(),
                },
            ],
        };

    public static BalancePerishableConfigModelItem ToBalance(this BoardItemPerishableSpawner data) =>
        new()
        {
            SetIDLevel = data.GetStringValue(),
            UsesEnergy = data.SpawnerConfig.UsesEnergy,
            Capacity = data.SpawnerConfig.Capacity,
            NonProbabilistic = data.SpawnerConfig.NonProbabilistic,
            HasProgressText = data.SpawnerConfig.HasProgressText,
            UseIndexedSpawn = data.SpawnerConfig.UseIndexedSpawn,
            PerishedSpawn = data.PerishedSpawn?.GetStringValue() ?? "",
            ChargeSetID = data.ChargeSetID,
            ChargedCapacity = data.ChargedCapacity,
            ShowItemPercentages = data.ShowItemPercentages,
            SpawnedItems = data.SpawnerConfig.GetSpawnedItems(false).ToBalance(),
            IndexedSpawnedItems = data.SpawnerConfig.IndexedSpawnedItemGroups.ConvertAll(group => new BalanceSpawnIndexedItemGroup
            {
                Index = group.Index,
                ItemList = group.SpawnedItems.ToBalance(),
            }),
        };

    public static BalanceChargeModelItem ToBalance(this BoardItemCharge data) =>
        new() { SetIDLevel = data.GetStringValue(), ChargedCapacity = data.ChargedCapacity };

    /// <summary>Entries without a definition are left out with a warning.</summary>
    public static List<BalanceSpawnItemModelItem> ToBalance(this List<SpawnedItem> items)
    {
        var models = new List<BalanceSpawnItemModelItem>();
        foreach (var item in items)
        {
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

    public static BalanceTaskSupportChestModel ToBalance(this TaskSupportChestConfig config) =>
        new() { Capacity = config.Capacity, Categories = config.Categories.ConvertAll(ToBalanceCategory) };

    public static BalanceTaskSupportCategory ToBalanceCategory(this TaskSupportChestCategory category) =>
        new() { Probability = category.Probability, Sets = [.. category.Sets.Values.Select(ToBalanceSet)] };

    public static BalanceTaskSupportCategorySet ToBalanceSet(this TaskSupportChestCategorySet set) =>
        new()
        {
            SetID = $"{set.SetID}",
            MinLevel = set.MinLevel,
            MaxLevel = set.MaxLevel,
        };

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
