namespace RibbonRoom;

public sealed class DailySuppliesFeature : GameFeature
{
    private static readonly RemoteFeature<DailySuppliesConfig> Config = new("daily_supplies_config")
    {
        FeatureActivatedBeforeThis = HotSalesFeature.Config,
    };

    public override IEnumerable<RemoteFeature> RemoteConfigs => [Config];

    public override void StartHandlers(FeatureManager features, PlayerSave player) =>
        features.StartHandler(
            new DailySuppliesHandler(Config.Value, player),
            Config.Value is { Disable: true } or { DailySuppliesList: [] }
        );
}
