namespace RibbonRoom;

/// <summary>Loads the built-in balance values when the game starts. Updates the active values after each fetch of configs.</summary>
public static class BalanceLoader
{
    // The tutorial steps for the fourth level of the sewing machine. Only players in balance group A can reach this level.
    private static readonly TutorialStepId[] TutorialStepsOfBalanceTestGroupA =
    [
        TutorialStepId.AskSewingMachineLast,
        TutorialStepId.SewingLastPiece,
        TutorialStepId.FeedSewingMachineLast,
    ];

    private static readonly PerGame<BalanceConfig?> LoadedActiveBalanceConfig = new(static () => null);

    private static readonly PerGame<Task<BalanceConfig>?> BuiltInBalanceLoading = new(static () => null);

    /// <summary>The built-in balance values. The getter waits until they are loaded.</summary>
    public static BalanceConfig BuiltInBalanceConfig => BuiltInBalanceLoadTask.GetAwaiter().GetResult();

    public static BalanceConfig? ActiveBalanceConfig
    {
        get => LoadedActiveBalanceConfig.Value;
        private set => LoadedActiveBalanceConfig.Value = value;
    }

    /// <summary>Loads the built-in balance values in the background, from the first call on.</summary>
    public static Task<BalanceConfig> BuiltInBalanceLoadTask =>
        BuiltInBalanceLoading.Value ??= BackgroundJobs.Run(() =>
            new BalanceConfig
            {
                IsDefault = true,
                Group = RemoteFeatures.BalanceTestGroup.ReadBuiltInValue().Group,
                BalanceValues = new(),
            }
        );

    /// <summary>Collects the balance values from the activated features, and adapts the item configs to them.</summary>
    /// <returns>The new values, and whether the player now belongs to another balance group.</returns>
    public static (BalanceConfig Balance, (bool IsChanged, int OldGroup) GroupChange) UpdateActiveBalanceConfig()
    {
        var activeConfig = CreateActiveBalanceConfig(BuiltInBalanceConfig);
        var group = BalanceConfig.GetBalanceTestGroupNumber(activeConfig.Group);
        var groupChange = CurrentGame.Player is { } player ? SaveBalanceTestGroup(player, group) : (IsChanged: false, OldGroup: -1);
        ActiveBalanceConfig = activeConfig;
        ApplyBalanceToItemConfigs(activeConfig);
        return (activeConfig, groupChange);
    }

    private static BalanceConfig CreateActiveBalanceConfig(BalanceConfig builtIn)
    {
        var fetched = RemoteFeatures.BalanceTestGroup.Value;
        return new()
        {
            IsDefault = fetched.IsDefault,
            Group = fetched.Group,
            BalanceValues = new(builtIn.BalanceValues),
        };
    }

    /// <summary>
    /// Saves the player's balance group, and returns whether it has changed. If no group was saved yet, the new group is compared with the
    /// group of the config that is still active.
    /// </summary>
    public static (bool IsChanged, int OldGroup) SaveBalanceTestGroup(PlayerSave playerSave, int currentGroup)
    {
        var savedBalance = playerSave.User.BalanceTestEntity ??= new(true);
        var oldGroup = savedBalance.SavedGroup;

        // If the service has delivered no config, the group is unknown. The player then keeps the old group, because a change of group can
        // remove tutorials and tasks.
        var isGroupUnknown = RemoteFeatures.BalanceTestGroup.IsUsingBuiltInFallback;
        var newGroup = isGroupUnknown ? oldGroup : currentGroup;
        var isInGroupA = newGroup == BalanceConfig.GetBalanceTestGroupNumber("A");
        if (!isInGroupA)
            SkipTutorialsOfBalanceTestGroupA(playerSave);
        savedBalance.SavedGroup = newGroup;
        LogManager.Log($"BalanceRollout , group isChanged: {newGroup != oldGroup} Group: {newGroup}");
        EventRaiser.RequestPlayerDataSave();
        return (newGroup != oldGroup, oldGroup);
    }

    public static void SkipTutorialsOfBalanceTestGroupA(PlayerSave playerSave)
    {
        foreach (var step in TutorialStepsOfBalanceTestGroupA)
            playerSave.SkipTutorialStep(step);
    }

    private static void ApplyBalanceToItemConfigs(BalanceConfig balanceConfig)
    {
        var balance = balanceConfig.BalanceValues;
        CurrencyItemRules.Instance.Initialize(RemoteFeatures.CurrencyItemSettings.Value, balance.CollectablesConfig);
        ItemConfigRegistry.Instance.Initialize(balanceConfig);
    }
}
