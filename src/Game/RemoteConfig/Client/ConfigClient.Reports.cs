/*
 * Raises analytics events about entered tests and about config values that don't come from the
 * default. ReportEnteredExperiments combines the stored test names and values with the install
 * version in one event, while the two private handlers pass on a single detail.
 */
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

// Telling analytics which experiments and forced values the player has met.
public static partial class ConfigClient
{
    public static ExperimentNamespaceReporter? ExperimentNamespaceReporter { get; set; }

    /// <summary>Reports the tests the player is in, without those that have since left the configuration.</summary>
    public static void ReportEnteredExperiments()
    {
        // Without a receiver the parameter list would be built for nothing.
        if (!EventBus<ReportEvents.PredefinedAttributesChanged>.HasReceivers)
            return;
        var running = RemoteFeatures.AllRules.Select(rule => rule.Key).Where(key => !string.IsNullOrEmpty(key)).ToHashSet();
        var parameters = new List<ReportController.EventParam>();
        if (
            UserAttributes.GetAttribute(UserAttributes.TEST_ENTERED_NAMES) is JArray names
            && UserAttributes.GetAttribute(UserAttributes.TEST_ENTERED_VALUES) is JArray values
        )
        {
            // The index is taken before the filter, so each name still finds its own value after
            // others are removed. A missing value becomes an empty text. If no rule has a key,
            // running is empty and all stored tests pass.
            parameters.AddRange(
                names
                    .Select((name, i) => new ReportController.EventParam($"{name}", $"{values.ElementAtOrDefault(i)}"))
                    .Where(test => running.Count == 0 || running.Contains(test.Key))
            );
        }
        // The version is added even if no test was entered, so the event can consist of it alone.
        if (UserAttributes.GetAttribute(UserAttributes.INSTALL_VERSION) is { } version)
            parameters.Add(new(UserAttributes.INSTALL_VERSION, $"{version}"));
        EventBus<ReportEvents.PredefinedAttributesChanged>.Raise(new(parameters));
    }

    private static void OnExperimentEntered(ConfigUtils.TestDetail detail) =>
        EventBus<ReportEvents.ABTestGroupAssigned>.Raise(
            new(detail.TestName, ConfigUtils.TestDetail.GetVariationName(detail.VariationID), detail.VariationID, IsTester())
        );

    private static void OnFeatureValueSourceChanged(ConfigUtils.ForcedValueTrackingDetail detail)
    {
        // Default values would say nothing about a rule or test, so they raise no event.
        if (detail.Source == ConfigUtils.FeatureSourceDefaultValue)
            return;
        EventBus<ReportEvents.FeatureValueUsed>.Raise(new(detail.TrackerName, IsTester(), detail.Source));
    }
}
