/*
 * Turns experiment data from the config engine and the user attributes into analytics events.
 * ReportEnteredExperiments builds one event from the stored names and variations, filtered by the
 * rule keys from AllFeatureRules. CreateSdkOptions hands OnExperimentEntered and
 * OnFeatureValueSourceChanged to the engine as callbacks, and they raise their events directly.
 * ExperimentAssignmentHashReporter takes the current hashes from
 * GetAssignmentHashesByExperimentNamespace, compares them with the ones kept in its entity, and
 * requests a save if it reported something.
 */
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

// Reports to analytics in which experiments the player takes part, and which config values a rule has set for the player.
public static partial class ConfigClient
{
    /// <summary>
    /// The factory yields null, so readers must expect null until LoadInstallationSave assigns a
    /// reporter.
    /// </summary>
    private static readonly PerGame<ExperimentAssignmentHashReporter?> HashReporter = new(static () => null);

    public static ExperimentAssignmentHashReporter? ExperimentAssignmentHashReporter
    {
        get => HashReporter.Value;
        set => HashReporter.Value = value;
    }

    /// <summary>
    /// Without an engine this is an empty sequence, so callers need no null check, but they can't
    /// tell a missing engine from a configuration without rules.
    /// </summary>
    private static IEnumerable<RemoteConfigRule> AllFeatureRules =>
        RemoteConfigEngine.GetInstance()?.ConfigDefinitionsByKey.Values.SelectMany(feature => feature.Rules) ?? [];

    /// <summary>Reports the experiments that the player has entered, without those that are no longer configured.</summary>
    public static void ReportEnteredExperiments()
    {
        if (!EventBus<AnalyticsEvents.EnteredExperimentsReported>.HasReceivers)
            return;
        var parameters = GetEnteredExperiments();
        var installVersion = UserAttributes.Current.GetAttribute(UserAttributes.INSTALL_VERSION);
        if (installVersion is not null)
            parameters.Add(new(UserAttributes.INSTALL_VERSION, $"{installVersion}"));
        EventBus<AnalyticsEvents.EnteredExperimentsReported>.Raise(new(parameters));
    }

    private static List<AnalyticsController.ReportValue> GetEnteredExperiments()
    {
        var names = UserAttributes.Current.GetAttribute(UserAttributes.ENTERED_EXPERIMENT_NAMES) as JArray;
        var values = UserAttributes.Current.GetAttribute(UserAttributes.ENTERED_EXPERIMENT_VARIATIONS) as JArray;
        // The casts also give null if an attribute holds something other than a JArray, so that
        // case ends here too.
        if (names is null || values is null)
            return [];
        var runningExperiments = AllFeatureRules.Select(rule => rule.Key).Where(key => !string.IsNullOrEmpty(key)).ToHashSet();
        // No rule keys at all means that there is nothing to compare with, for example before an
        // engine exists. The filter is then switched off, because it would otherwise drop every
        // entered experiment.
        var areRunningExperimentsUnknown = runningExperiments.Count == 0;
        var experiments = new List<AnalyticsController.ReportValue>();
        foreach (var (index, name) in names.Index())
        {
            // Names and variations are paired by position. If there are three names but two
            // values, the third name is reported with an empty value instead of failing.
            if (areRunningExperimentsUnknown || runningExperiments.Contains($"{name}"))
                experiments.Add(new($"{name}", $"{values.ElementAtOrDefault(index)}"));
        }
        return experiments;
    }

    /// <summary>Returns the player's assignment hash, from 0 to 1, in every experiment namespace that a rule uses.</summary>
    public static Dictionary<string, double> GetAssignmentHashesByExperimentNamespace()
    {
        var userId = UserAttributes.Current.GetAttribute(UserAttributes.USER_ID);
        if (userId is null)
            return [];
        // OfType drops the rules that have no namespace. DistinctBy is needed because several
        // rules can share a namespace, and ToDictionary throws on a duplicate key.
        var namespaces = AllFeatureRules
            .Select(rule => rule.Namespace)
            .OfType<ExperimentNamespace>()
            .DistinctBy(usedNamespace => usedNamespace.Id);
        return namespaces.ToDictionary(
            usedNamespace => usedNamespace.Id,
            usedNamespace => ConfigRuleEvaluator.GetUserHashFractionInNamespace($"{userId}", usedNamespace)
        );
    }

    private static void OnExperimentEntered(ExperimentEnrollment enrollment) =>
        EventBus<AnalyticsEvents.ABTestGroupAssigned>.Raise(
            new(
                enrollment.ExperimentName,
                ExperimentEnrollment.GetVariationLetter(enrollment.VariationID),
                enrollment.VariationID,
                Installation.IsTester()
            )
        );

    private static void OnFeatureValueSourceChanged(ConfigUtils.ConfigValueSourceChange detail)
    {
        if (detail.Source == ConfigUtils.DefaultValueSourceName)
            return;
        EventBus<AnalyticsEvents.RemoteConfigValueUsed>.Raise(new(detail.RuleOrExperimentName, Installation.IsTester(), detail.Source));
    }
}

/// <summary>
/// Reports the player's assignment hash in each experiment namespace, if it is new or changed. The hash, from 0 to 1, determines which
/// experiments include the player.
/// </summary>
public class ExperimentAssignmentHashReporter(ExperimentNamespacesEntity entity)
{
    private const float MinHashDifferenceToReport = 0.0001f;

    public void ReportChangedAssignmentHashes()
    {
        var hasChanges = false;
        foreach (var (name, hash) in ConfigClient.GetAssignmentHashesByExperimentNamespace())
        {
            var reported = entity.NamespaceEntityItems.Find(item => item.NamespaceName == name);
            // A new item skips the comparison below, so even a hash of 0 is reported the first
            // time.
            if (reported is null)
            {
                reported = new() { NamespaceName = name };
                entity.NamespaceEntityItems.Add(reported);
            }
            else if (Math.Abs(reported.NamespaceValue - hash) < MinHashDifferenceToReport)
                continue;
            // The item changes only when it is reported, so small drifts add up against the last
            // reported hash: after 0.5, a hash of 0.50006 is skipped, but 0.50012 is reported. The
            // value must be set before the event is raised, because the event receives this item.
            reported.NamespaceValue = hash;
            EventBus<AnalyticsEvents.PlayerAssignedToExperimentNamespace>.Raise(new(reported));
            hasChanges = true;
        }
        if (hasChanges)
            EventRaiser.RequestPlayerDataSave();
    }
}
