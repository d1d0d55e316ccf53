/*
 * Starts a DailySuppliesHandler for the player if the daily supplies config has a value, and
 * passes on its Disable; without a value nothing is started.
 */
namespace VevazAzovaz.TimedFeatures;

/// <summary>The shop's shelf of the day.</summary>
public sealed class DailySuppliesFeature : GameFeature
{
    public override void Start(MasterFeatureHandler features, BoardEntity player)
    {
        if (VeskClient.GetFeatureValue<VeskDailySuppliesConfig>(Features.KeyDailySuppliesConfig)?.GetValue() is { } supplies)
            features.StartHandler(new DailySuppliesHandler(supplies, player), supplies.Disable);
    }
}
