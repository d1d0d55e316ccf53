/*
 * Ties the tap countdown to its remote config, whose Disable switch is read when StartHandlers
 * runs and is passed along with a new handler.
 */
namespace RibbonRoom;

public sealed class LuckyTapsFeature : GameFeature
{
    /// <summary>The config's built-in value is in <c>content/defaults/default_lucky_taps_config.json</c>.</summary>
    public static readonly RemoteFeature<LuckyTapsConfig> RemoteConfig = new("lucky_taps_config");

    public override IEnumerable<RemoteFeature> RemoteConfigs => [RemoteConfig];

    public override void StartHandlers(FeatureManager features, PlayerSave player) =>
        features.StartHandler(new LuckyTapsHandler(), isDisabledByConfig: RemoteConfig.Value.Disable);
}
