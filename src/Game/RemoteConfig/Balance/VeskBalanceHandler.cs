/*
 * Assembles one complete set of balance values from the records in LocalFeatureValues and two
 * records loaded by name. The first read of BalanceConfigLocalDefault runs LoadBuiltIn and stores
 * the result, which later reads share. BalanceConfigMain is held separately and can be set only
 * from within this class, so readers must expect null until that has happened.
 */
namespace VevazAzovaz.RemoteConfig;

/// <summary>Builds the built-in balance when the game starts, and the balance in force after each fetch.</summary>
public static partial class VeskBalanceHandler
{
    private static VeskModelBalanceConfig? _localDefault;

    /// <summary>
    /// Each reader gets the same instance, so a change to it is seen by the others. If building it
    /// throws, the field stays null and the next read tries again.
    /// </summary>
    public static VeskModelBalanceConfig BalanceConfigLocalDefault => _localDefault ??= new()
    {
        IsDefault = true, Group = LocalFeatureValues.BalanceConfig.Group, BalanceValues = LoadBuiltIn(),
    };

    public static VeskModelBalanceConfig? BalanceConfigMain { get; private set; }

    private static BalanceValues LoadBuiltIn()
    {
        // A record that yields null is replaced by an empty one, so these members are set even if
        // content is missing. For the same reason, the list of progressive models has one entry in
        // either case.
        var values = new BalanceValues
        {
            BalanceBoosterConfig = LocalFeatureValues.BoosterConfigModel.GetValue() ?? new(),
            BalanceJackpotConfig = LocalFeatureValues.JackpotConfig.GetValue() ?? new(),
            BalanceSeasonPassConfig = LocalFeatureValues.SeasonPassConfig.GetValue() ?? new(),
            BalanceCollectableConfig = LocalFeatureValues.BalanceCollectableConfig.GetValue() ?? new(),
            BalanceOrlansSafeConfig = LocalFeatureValues.OrlansSafeConfig.GetValue() ?? new(),
            BalanceRewardedAdConfig = LocalFeatureValues.RewardedAdConfig.GetValue() ?? new(),
            BalanceEnergyRefillCost = LocalFeatureValues.EnergyRefillConfig.GetValue() ?? new(),
            BalanceShopConfig = LocalFeatureValues.ShopConfig.GetValue() ?? new(),
            BalanceInitialBoardConfig = LocalFeatureValues.InitialBoardConfig.GetValue() ?? new(),
            BalanceEndlessConfig = LocalFeatureValues.EndlessConfig.GetValue() ?? new(),
            BalanceCalendarConfig = LocalFeatureValues.BalanceCalendarConfig.GetValue() ?? new(),
            BalanceLevelRewardConfig = LocalFeatureValues.LevelRewardConfig.GetValue() ?? new(),
            BalanceMetaTaskConfig = DefaultRecords.Load<BalanceMetaTaskConfigModel>("default_meta_task_config") ?? new(),
            BalanceBoardTaskConfig = DefaultRecords.Load<BalanceBoardTaskConfigModel>("default_boardtask_config") ?? new(),
            BalanceChestConfig = LocalFeatureValues.BalanceChestConfig.GetValue() ?? new(),
            BalanceSpawnerConfig = LocalFeatureValues.BalanceSpawnerConfig.GetValue() ?? new(),
            BalanceProgressiveConfigModels = [LocalFeatureValues.BalanceSewingMachine.GetSewingMachineValue() ?? new()],
            BalanceSpecialTask = LocalFeatureValues.SpecialTaskConfig.GetValue() ?? new(),
            BalanceTimeLimitedTask = LocalFeatureValues.TimeLimitedTaskConfig.GetValue() ?? new(),
        };
        // These two records go in through methods, which an object initializer can't call, so they
        // have to follow once the object exists.
        values.SetBalanceBubbleConfig(LocalFeatureValues.BubbleConfig.GetValue() ?? new());
        values.SetBalanceItemSetConfig(LocalFeatureValues.ItemSetConfig.GetValue() ?? new());
        return values;
    }
}
