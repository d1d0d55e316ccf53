namespace RibbonRoom;

/// <summary>Loads the built-in balance values when the game starts. Updates the active values after each fetch of configs.</summary>
public static class BalanceLoader
{
    // The tutorial steps for the fourth level of the sewing machine. Only players in balance group A can reach this level.
    private static readonly TutorialStepId[] TutorialStepsOfBalanceGroupA =
    [
        TutorialStepId.AskSewingMachineLast,
        TutorialStepId.SewingLastPiece,
        TutorialStepId.FeedSewingMachineLast,
    ];

    private static Task<BalanceConfig>? _builtInBalanceLoadTask;

    /// <summary>The built-in balance values. The getter waits until they are loaded.</summary>
    public static BalanceConfig BuiltInBalanceConfig => BuiltInBalanceLoadTask.GetAwaiter().GetResult();

    public static BalanceConfig? ActiveBalanceConfig { get; private set; }

    private static Task<BalanceConfig> BuiltInBalanceLoadTask =>
        _builtInBalanceLoadTask ??= BackgroundJobs.Run(() =>
            new BalanceConfig
            {
                IsDefault = true,
                Group = RemoteFeatures.BalanceGroup.ReadBuiltIn().Group,
                BalanceValues = new(),
            }
        );

    /// <summary>Starts to load the built-in balance in the background. Returns the default features for the config engine.</summary>
    public static IReadOnlyDictionary<string, RemoteConfigDefinition> StartLoadingAndGetDefaultFeatures()
    {
        _ = BuiltInBalanceLoadTask;
        return RemoteFeatures.DefaultFeatures;
    }

    /// <summary>
    /// Collects the balance values from the activated features, checks whether the balance group has changed, and initializes the managers.
    /// </summary>
    public static async Task<BalanceConfig> UpdateActiveBalanceConfig()
    {
        var builtIn = await BuiltInBalanceLoadTask;
        var activeConfig = CreateActiveBalanceConfig(builtIn);

        var master = MasterController.Instance;
        var group = BalanceConfig.GetBalanceGroupNumber(activeConfig.Group);
        var groupChange = master?.PlayerSave is { } player ? SaveBalanceGroup(player, group) : (IsChanged: false, OldGroup: -1);
        ActiveBalanceConfig = activeConfig;
        ApplyBalanceToManagers(activeConfig);
        if (groupChange.IsChanged)
            master!.UpdateSaveForNewBalanceGroup(groupChange.OldGroup).FireAndForget();
        else
            master?.UpdateSaveForUnchangedBalanceGroup().FireAndForget();
        return activeConfig;
    }

    private static BalanceConfig CreateActiveBalanceConfig(BalanceConfig builtIn)
    {
        var fetched = RemoteFeatures.BalanceGroup.Value;
        return new()
        {
            IsDefault = fetched.IsDefault,
            Group = fetched.Group,
            BalanceValues = new(builtIn.BalanceValues),
        };
    }

    /// <summary>
    /// Saves the player's balance group, and returns whether it has changed. If no group was saved yet, the new group is compared with that
    /// of the config which is still active.
    /// </summary>
    public static (bool IsChanged, int OldGroup) SaveBalanceGroup(PlayerSave playerSave, int currentGroup)
    {
        var savedBalance = playerSave.User.BalanceTestEntity ??= new(true);
        var oldGroup = savedBalance.SavedGroup;

        // If the service has delivered no config, the group is unknown. The player then keeps the old group, because a change of group can
        // remove tutorials and tasks.
        var isGroupUnknown = RemoteFeatures.BalanceGroup.IsUsingBuiltInFallback;
        var newGroup = isGroupUnknown ? oldGroup : currentGroup;
        if (newGroup != 0)
            SkipTutorialsOfBalanceGroupA(playerSave);
        savedBalance.SavedGroup = newGroup;
        LogManager.Log($"BalanceRollout , group isChanged: {newGroup != oldGroup} Group: {newGroup}");
        EventBusRaiser.SavePlayerData();
        return (newGroup != oldGroup, oldGroup);
    }

    public static void SkipTutorialsOfBalanceGroupA(PlayerSave playerSave)
    {
        foreach (var step in TutorialStepsOfBalanceGroupA)
            playerSave.SkipTutorialStep(step);
    }

    private static void ApplyBalanceToManagers(BalanceConfig balanceConfig)
    {
        var balance = balanceConfig.BalanceValues;
        CollectableManager.Instance.Initialize(RemoteFeatures.CollectableOverrides.Value, balance.CollectablesConfig);
        ItemConfigRegistry.Instance.Initialize(balanceConfig);
    }
}
