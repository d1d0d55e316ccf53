/*
 * Builds the daily supplies handler from the remote config and the player's save, and passes
 * StartHandler a flag that is true when the config sets Disable or lists no slots.
 */
namespace RibbonRoom;

public sealed class DailySuppliesFeature : GameFeature
{
    private static readonly RemoteFeature<DailySuppliesConfig> RemoteConfig = new("daily_supplies_config");

    public override IEnumerable<RemoteFeature> RemoteConfigs => [RemoteConfig];

    public override void StartHandlers(FeatureManager features, PlayerSave player) =>
        features.StartHandler(
            new DailySuppliesHandler(RemoteConfig.Value, player),
            RemoteConfig.Value is { Disable: true } or { DailySuppliesList: [] }
        );
}
