namespace RibbonRoom;

/// <summary>Activates the fetched configs, which means that the game starts to use them.</summary>
public static class RemoteConfigActivation
{
    public static IEnumerable<RemoteConfigRule> AllFeatureRules =>
        RemoteConfigEngine.GetInstance()?.ConfigDefinitionsByKey.Values.SelectMany(feature => feature.Rules) ?? [];

    public static void ActivateFeatures(bool logFeaturesForTesters)
    {
        try
        {
            var engine = RemoteConfigEngine.GetInstance() ?? throw new InvalidOperationException("Vesk not initialized");
            engine.ActivateConfigDefinitions(logsConfigValues: false);
            EventRaiser.RequestPlayerDataSave();
            if (logFeaturesForTesters && Installation.IsTester())
                RemoteConfigLog.LogAttributesAndFeatures();
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("ActivateFeatures exception", failure);
        }
    }

    /// <summary>
    /// Updates the balance values and adapts the player's progress to them. Even if this fails, the configs count as activated.
    /// </summary>
    public static async Task UpdateBalanceConfigAndPlayerProgress()
    {
        try
        {
            var balance = await UpdateActiveBalanceConfig();
            AdaptPlayerProgressToBalanceConfig(balance);
            EventRaiser.RequestPlayerDataSave();
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("Exception in rollout", failure);
        }
        CurrentGame.IsRemoteConfigActivated = true;
    }

    /// <summary>Updates the balance values, and adapts the player's save to a new balance group.</summary>
    public static async Task<BalanceConfig> UpdateActiveBalanceConfig()
    {
        await BalanceLoader.BuiltInBalanceLoadTask;
        var (balance, groupChange) = BalanceLoader.UpdateActiveBalanceConfig();
        if (groupChange.IsChanged)
            GameRoot.Instance.BalanceGroupChange.UpdateSaveForNewBalanceTestGroup(groupChange.OldGroup).FireAndForget();
        else
            GameRoot.Instance?.BalanceGroupChange.UpdateSaveForLoadedBalanceValues().FireAndForget();
        return balance;
    }

    public static void AdaptPlayerProgressToBalanceConfig(BalanceConfig balanceConfig)
    {
        if (CurrentGame.Player is not { } player)
            return;
        var advanceToEndOfTask = RemoteFeatures.BoardTasks.Value.ApplyRollout;
        new LevelAndTaskTableMigration(player, balanceConfig.BalanceValues).AdaptToChangedLevelAndTaskTables(advanceToEndOfTask);
    }

    /// <summary>Returns the player's assignment hash, from 0 to 1, in every experiment namespace that a rule uses.</summary>
    public static Dictionary<string, double> GetAssignmentHashesByExperimentNamespace()
    {
        var userId = UserAttributes.GetAttribute(UserAttributes.USER_ID);
        if (userId is null)
            return [];
        var namespaces = AllFeatureRules
            .Select(rule => rule.Namespace)
            .OfType<ExperimentNamespace>()
            .DistinctBy(usedNamespace => usedNamespace.Id);
        return namespaces.ToDictionary(
            usedNamespace => usedNamespace.Id,
            usedNamespace => ConfigRuleEvaluator.GetUserHashFractionInNamespace($"{userId}", usedNamespace)
        );
    }
}
