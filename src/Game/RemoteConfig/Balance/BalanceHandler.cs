namespace RibbonRoom;

/// <summary>Builds the built-in balance when the game starts, and the balance in force after each fetch.</summary>
public static class BalanceHandler
{
    // The lessons of the sewing machine's fourth level, which only group A has.
    private static readonly TutorialStepId[] TutorialStepsOfGroupA =
    [
        TutorialStepId.AskSewingMachineLast,
        TutorialStepId.SewingLastPiece,
        TutorialStepId.FeedSewingMachineLast,
    ];

    private static Task<BalanceConfig>? _builtInConfigLoad;

    /// <summary>Whoever asks before the background load is over waits for it.</summary>
    public static BalanceConfig BuiltInBalanceConfig => BuiltInConfigLoad.GetAwaiter().GetResult();

    public static BalanceConfig? ActiveBalanceConfig { get; private set; }

    private static Task<BalanceConfig> BuiltInConfigLoad =>
        _builtInConfigLoad ??= BackgroundJobs.Run(() =>
            new BalanceConfig
            {
                IsDefault = true,
                Group = RemoteFeatures.BalanceGroup.ReadBuiltIn().Group,
                BalanceValues = new(),
            }
        );

    /// <summary>Begins to read the built-in balance on a worker, and answers the table of local defaults for the engine.</summary>
    public static IReadOnlyDictionary<string, Feature> StartLoadingBuiltInBalance()
    {
        _ = BuiltInConfigLoad;
        return RemoteFeatures.DefaultFeatures;
    }

    /// <summary>Gathers the balance from the activated features, notices a change of group, and hands it to the managers.</summary>
    public static async Task<BalanceConfig> UpdateActiveBalance()
    {
        var builtIn = await BuiltInConfigLoad;
        var fetched = RemoteFeatures.BalanceGroup.Value;
        var main = new BalanceConfig
        {
            IsDefault = fetched.IsDefault,
            Group = fetched.Group,
            BalanceValues = new(builtIn.BalanceValues),
        };

        var master = MasterController.Instance;
        var group = BalanceConfig.GetBalanceGroup(main.Group);
        var groupChange = (IsChanged: false, OldGroup: -1);
        if (master?.BoardEntity != null)
            groupChange = UpdateBalanceGroup(master.BoardEntity, group);
        ActiveBalanceConfig = main;
        InitializeManagers(main);
        if (groupChange.IsChanged)
            master!.UpdateSaveForNewBalanceGroup(groupChange.OldGroup).FireAndForget();
        else
            master?.UpdateSaveForSameBalanceGroup().FireAndForget();
        return main;
    }

    /// <summary>A player without a record of the group counts as having been in the one still in force.</summary>
    public static (bool IsChanged, int OldGroup) UpdateBalanceGroup(BoardEntity boardEntity, int currentGroup)
    {
        var record = boardEntity.User.BalanceTestEntity ??= new(true);
        var oldGroup = record.SavedGroup;

        // The group is only a guess then, and a change of group can cost lessons and tasks.
        if (RemoteFeatures.BalanceGroup.IsUsingFallback)
            currentGroup = oldGroup;
        if (currentGroup != 0)
            ExcludeTutorialsOfGroupA(boardEntity);
        record.SavedGroup = currentGroup;
        LogManager.Log($"BalanceRollout , group isChanged: {currentGroup != oldGroup} Group: {currentGroup}");
        EventBusRaiser.SaveBoard();
        return (currentGroup != oldGroup, oldGroup);
    }

    public static void ExcludeTutorialsOfGroupA(BoardEntity boardEntity)
    {
        foreach (var step in TutorialStepsOfGroupA)
            boardEntity.SkipTutorialStep(step);
    }

    private static void InitializeManagers(BalanceConfig balanceConfig)
    {
        var balance = balanceConfig.BalanceValues;
        CollectableManager.Instance.Initialize(RemoteFeatures.CollectableOverrides.Value, balance.BalanceCollectableConfig);
        ItemConfigRegistry.Instance.Initialize(balanceConfig);
    }
}
