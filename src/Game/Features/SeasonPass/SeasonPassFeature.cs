namespace RibbonRoom;

/// <summary>The season pass: four weeks of presents for finished tasks.</summary>
public sealed partial class SeasonPassFeature : GameFeature
{
    public static readonly RemoteFeature<SeasonPassConfig> Config = new("season_pass_config") { After = RemoteFeatures.CalendarSwitch };

    public override IEnumerable<RemoteFeature> Configuration => [Config];

    public override ShopBasePackage? CreatePackage(string kind) => kind == "SeasonPass" ? new ShopSeasonPassPackage() : null;

    public override void Start(MasterFeatureHandler features, BoardEntity player) => features.StartHandler(new SeasonPassHandler());
}
