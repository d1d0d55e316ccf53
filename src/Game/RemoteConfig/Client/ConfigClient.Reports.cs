using Newtonsoft.Json.Linq;

namespace RibbonRoom;

// Telling analytics which experiments and forced values the player has met.
public static partial class ConfigClient
{
    public static NamespaceHandler? NamespaceHandler { get; set; }

    /// <summary>Reports the tests the player is in, without those that have since left the configuration.</summary>
    public static void SendPredefinedAttributeEvent()
    {
        if (!EventBus<ReportEvent.PreDefinedAttributes>.IsHeard)
            return;
        var running = RemoteFeatures.AllRules.Select(rule => rule.Key).Where(key => !string.IsNullOrEmpty(key)).ToHashSet();
        var parameters = new List<ReportController.EventParam>();
        if (
            UserAttributes.GetAttribute(UserAttributes.TEST_ENTERED_NAMES) is JArray names
            && UserAttributes.GetAttribute(UserAttributes.TEST_ENTERED_VALUES) is JArray values
        )
        {
            parameters.AddRange(
                names
                    .Select((name, i) => new ReportController.EventParam($"{name}", $"{values.ElementAtOrDefault(i)}"))
                    .Where(test => running.Count == 0 || running.Contains(test.Key))
            );
        }
        if (UserAttributes.GetAttribute(UserAttributes.INSTALL_VERSION) is { } version)
            parameters.Add(new(UserAttributes.INSTALL_VERSION, $"{version}"));
        EventBus<ReportEvent.PreDefinedAttributes>.Raise(new(parameters));
    }

    private static void ExperimentTrackingCallback(ConfigUtils.TestDetail detail) =>
        EventBus<ReportEvent.ABTestEvent>.Raise(
            new(detail.TestName, ConfigUtils.TestDetail.GetVariationName(detail.VariationID), detail.VariationID, IsTester())
        );

    private static void FeatureValueTrackingCallback(ConfigUtils.ForcedValueTrackingDetail detail)
    {
        if (detail.Source == ConfigUtils.FeatureSourceDefaultValue)
            return;
        EventBus<ReportEvent.FeatureValueEnter>.Raise(new(detail.TrackerName, IsTester(), detail.Source));
    }
}
