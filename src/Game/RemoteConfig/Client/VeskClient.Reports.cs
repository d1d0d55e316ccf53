/*
 * Turns engine callbacks and stored test attributes into analytics events on the event bus.
 * InitializeVesk hands the two tracking callbacks to the engine, which reports single experiments
 * and feature values through them. SendPredefinedAttributeEvent instead sends a summary of the
 * tests entered and the install version in one event.
 */
using Newtonsoft.Json.Linq;

namespace VevazAzovaz.RemoteConfig;

// Telling analytics which experiments and forced values the player has met.
public static partial class VeskClient
{
    public static VeskNamespaceHandler? VeskNamespaceHandler { get; set; }

    /// <summary>Reports the tests the player is in, without those that have since left the configuration.</summary>
    public static void SendPredefinedAttributeEvent()
    {
        if (!EventBus<FirebaseEvent.PreDefinedAttributes>.IsHeard)
            return;
        var running = Features.AllRules.Select(rule => rule.Key).Where(key => !string.IsNullOrEmpty(key)).ToHashSet();
        var parameters = new List<FirebaseController.EventParam>();
        if (
            VeskAttribute.GetAttribute(VeskAttribute.TEST_ENTERED_NAMES) is JArray names
            && VeskAttribute.GetAttribute(VeskAttribute.TEST_ENTERED_VALUES) is JArray values
        )
        {
            // Names and values are parallel arrays paired by index, and a name without a value
            // gets an empty text. If no rule has a key, all tests are kept, because there is
            // nothing to compare them with.
            parameters.AddRange(
                names
                    .Select((name, i) => new FirebaseController.EventParam($"{name}", $"{values.ElementAtOrDefault(i)}"))
                    .Where(test => running.Count == 0 || running.Contains(test.Key))
            );
        }
        if (VeskAttribute.GetAttribute(VeskAttribute.INSTALL_VERSION) is { } version)
            parameters.Add(new(VeskAttribute.INSTALL_VERSION, $"{version}"));
        EventBus<FirebaseEvent.PreDefinedAttributes>.Raise(new(parameters));
    }

    private static void ExperimentTrackingCallback(VeskUtils.TestDetail detail) =>
        EventBus<FirebaseEvent.ABTestEvent>.Raise(
            new(detail.TestName, VeskUtils.TestDetail.GetVariationName(detail.VariationID), detail.VariationID, IsTester())
        );

    private static void FeatureValueTrackingCallback(VeskUtils.ForcedValueTrackingDetail detail)
    {
        // Default values raise no event, so only values from another source are reported.
        if (detail.Source == VeskUtils.FeatureSourceDefaultValue)
            return;
        EventBus<FirebaseEvent.FeatureValueEnter>.Raise(new(detail.TrackerName, IsTester(), detail.Source));
    }
}
