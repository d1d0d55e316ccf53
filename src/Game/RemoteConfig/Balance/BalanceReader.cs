/*
 * Assembles a complete BalanceValues in two stages. ReadBuiltIn fills one from local content, and
 * ReadDelivered takes such a finished set, both as the fallback for nearly every part and as the
 * measure for two completeness checks. Plain records go through Part and compressed tables through
 * Table; both pass what they found to Checked, and a rejected value ends in Refused, which logs it
 * and hands back the fallback. One rejected part therefore doesn't stop the others from taking
 * effect. The class keeps no state, so each call reads its sources again.
 */
namespace VevazAzovaz.RemoteConfig;

/// <summary>Gathers the parts of the balance: from the content, or from the activated features.</summary>
public static class BalanceReader
{
    /// <summary>
    /// Sources that give null are replaced by empty models, so a gap in the content shows up as an
    /// empty part and not as an error here. None of the completeness checks of ReadDelivered run on
    /// these values.
    /// </summary>
    public static BalanceValues ReadBuiltIn()
    {
        // Read before the tasks, which are expanded from it. The same instance is returned as
        // BalanceLevelRewardConfig, so levels and board tasks come from one table.
        var levels = LocalFeatureValues.LevelRewardConfig.GetValue() ?? new();
        var boardTasks = DefaultRecords.Load<BalanceBoardTaskConfigModel>("default_boardtask_config") ?? new();
        // Replaces whatever task data the loaded record held; only its other fields survive. To
        // change the built-in tasks, change the level data or TaskPlan.
        boardTasks.BoardTaskData = TaskPlan.Expand(levels.LevelData);
        // BalanceProgressiveConfigModels must get at least one element, because ReadDelivered
        // reads its index 0 without a check.
        return new()
        {
            BalanceEnergyRefillCost = LocalFeatureValues.EnergyRefillConfig.GetValue() ?? new(),
            BalanceRewardedAdConfig = LocalFeatureValues.RewardedAdConfig.GetValue() ?? new(),
            BalanceShopConfig = LocalFeatureValues.ShopConfig.GetValue() ?? new(),
            BalanceOrlansSafeConfig = LocalFeatureValues.OrlansSafeConfig.GetValue() ?? new(),
            BalanceCollectableConfig = LocalFeatureValues.BalanceCollectableConfig.GetValue() ?? new(),
            BalanceEndlessConfig = LocalFeatureValues.EndlessConfig.GetValue() ?? new(),
            BalanceSeasonPassConfig = LocalFeatureValues.SeasonPassConfig.GetValue() ?? new(),
            BalanceInitialBoardConfig = LocalFeatureValues.InitialBoardConfig.GetValue() ?? new(),
            BalanceMetaTaskConfig = MetaTaskPlan.Load().Expand(),
            BalanceLevelRewardConfig = levels,
            BalanceBoosterConfig = LocalFeatureValues.BoosterConfigModel.GetValue() ?? new(),
            BalanceBoardTaskConfig = boardTasks,
            BalanceCalendarConfig = LocalFeatureValues.BalanceCalendarConfig.GetValue() ?? new(),
            BalanceChestConfig = LocalFeatureValues.BalanceChestConfig.GetValue() ?? new(),
            BalanceSpawnerConfig = LocalFeatureValues.BalanceSpawnerConfig.GetValue() ?? new(),
            BalanceProgressiveConfigModels = [LocalFeatureValues.BalanceSewingMachine.GetSewingMachineValue() ?? new()],
            BalanceSpecialTask = LocalFeatureValues.SpecialTaskConfig.GetValue() ?? new(),
            BalanceTimeLimitedTask = LocalFeatureValues.TimeLimitedTaskConfig.GetValue() ?? new(),
            MainBoardBubbleConfig = LocalFeatureValues.BubbleConfig.GetValue() ?? new(),
            MainBoardItemSetConfig = LocalFeatureValues.ItemSetConfig.GetValue() ?? new(),
        };
    }

    /// <summary>A delivered part replaces the built-in one whole; one that is missing, marked default or malformed leaves it.</summary>
    public static BalanceValues ReadDelivered(BalanceValues builtIn) =>
        new()
        {
            BalanceEnergyRefillCost = Part(Features.KeyEnergyRefillConfig, builtIn.BalanceEnergyRefillCost),
            BalanceRewardedAdConfig = Part(Features.KeyRewardedAdConfig, builtIn.BalanceRewardedAdConfig),
            BalanceShopConfig = Part(Features.KeyShopConfig, builtIn.BalanceShopConfig),
            BalanceOrlansSafeConfig = Part(Features.KeyOrlansSafeConfig, builtIn.BalanceOrlansSafeConfig),
            BalanceCollectableConfig = Part(Features.KeyBalanceCollectableConfig, builtIn.BalanceCollectableConfig),
            BalanceEndlessConfig = Part(Features.KeyEndlessConfig, builtIn.BalanceEndlessConfig),
            BalanceSeasonPassConfig = Part(Features.KeySeasonPassConfig, builtIn.BalanceSeasonPassConfig),
            BalanceInitialBoardConfig = Part(Features.KeyInitialBoardConfig, builtIn.BalanceInitialBoardConfig, board =>
                board.InitialPositionData.Count >= builtIn.BalanceInitialBoardConfig.InitialPositionData.Count
            ),
            BalanceMetaTaskConfig = Table(Features.KeyMetaTaskConfig, builtIn.BalanceMetaTaskConfig, tasks =>
                tasks.GetCharacterLevels().IsSupersetOf(builtIn.BalanceMetaTaskConfig.GetCharacterLevels())
            ),
            // Which built-in level table applies depends on the player, whose record was not loaded the first time.
            BalanceLevelRewardConfig = Part(
                Features.KeyLevelRewardConfig,
                LocalFeatureValues.LevelRewardConfig.GetValue() ?? new(),
                levels => levels.LevelData.LevelItems.Count > 0
            ),
            BalanceBoosterConfig = Part(Features.KeyBoosterConfig, builtIn.BalanceBoosterConfig),
            BalanceBoardTaskConfig = Table(Features.KeyBalanceBoardTaskConfig, builtIn.BalanceBoardTaskConfig, tasks =>
                tasks.BoardTaskData.TaskList.Count > 0
            ),
            BalanceCalendarConfig = Part(Features.KeyBalanceCalendarConfig, builtIn.BalanceCalendarConfig),
            BalanceChestConfig = Part(Features.KeyBalanceChestConfig, builtIn.BalanceChestConfig),
            BalanceSpawnerConfig = Part(Features.KeyBalanceSpawnerConfig, builtIn.BalanceSpawnerConfig),
            BalanceProgressiveConfigModels = [Part(Features.KeySewingMachineConfig, builtIn.BalanceProgressiveConfigModels[0])],
            BalanceSpecialTask = Part(Features.KeySpecialTaskConfig, builtIn.BalanceSpecialTask),
            BalanceTimeLimitedTask = Part(Features.KeyTimeLimitedTaskConfig, builtIn.BalanceTimeLimitedTask),
            MainBoardBubbleConfig = Part(Features.KeyBubbleConfig, builtIn.MainBoardBubbleConfig),
            MainBoardItemSetConfig = Part(Features.KeyItemSetConfig, builtIn.MainBoardItemSetConfig),
        };

    /// <summary>
    /// A missing or default record gives the built-in part silently, without a warning. The
    /// fallback is the same instance, not a copy, so a later change to it would show in both sets.
    /// Without isPlayable every delivered record passes, since null == false is false. With it, a
    /// built-in board of 10 positions refuses a delivered one of 9 and accepts one of 10.
    /// </summary>
    private static T Part<T>(string key, T builtIn, Predicate<T>? isPlayable = null)
        where T : RemoteRecord<T> =>
        VeskClient.GetFeatureValue<T>(key) is { IsDefault: false } delivered ? Checked(key, delivered, builtIn, isPlayable) : builtIn;

    private static T Table<T>(string key, T builtIn, Predicate<T>? isPlayable = null)
        where T : class
    {
        // A missing feature, a null string and an empty string all mean that nothing was
        // delivered, so none of them is logged. IsDefault isn't consulted here, unlike in Part.
        if (VeskClient.GetFeatureValue<VeskModelBalanceConfig.CompressedVeskConfig>(key)?.CompressedString is not { Length: > 0 } packed)
            return builtIn;
        // Covers unpacking, parsing, conversion and the isPlayable check. Only damaged data and
        // malformed JSON are caught; another exception would leave ReadDelivered without a result.
        try
        {
            // JSON that converts to null becomes the built-in table before the check, so whatever
            // isPlayable answers, the result is then the built-in one.
            return Checked(key, VeskJson.Convert<T>(VeskJson.Parse(JsonUtils.GzipDecompress(packed))) ?? builtIn, builtIn, isPlayable);
        }
        catch (Exception failure) when (failure is InvalidDataException || VeskJson.IsMalformed(failure))
        {
            return Refused(key, failure.Message, builtIn);
        }
    }

    // Most parts may be empty, but there is no game without cells, levels or tasks, and the makeovers would end with a friend who has none.
    private static T Checked<T>(string key, T delivered, T builtIn, Predicate<T>? isPlayable) =>
        isPlayable?.Invoke(delivered) == false ? Refused(key, "its table is incomplete", builtIn) : delivered;

    /// <summary>
    /// Returns the fallback so that callers can log and answer in a single expression.
    /// </summary>
    private static T Refused<T>(string key, string reason, T builtIn)
    {
        LogManager.LogWarningAll($"The feature {key} is malformed: {reason}");
        return builtIn;
    }
}
