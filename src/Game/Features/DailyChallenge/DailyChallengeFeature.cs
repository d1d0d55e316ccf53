namespace RibbonRoom;

/// <summary>The daily challenge: a small party each day, and a track of prizes for the week.</summary>
public sealed class DailyChallengeFeature : GameFeature
{
    public static readonly RemoteFeature<DailyChallengeConfig> Config = new("daily_challenge") { After = RemoteFeatures.TestDownload };

    public override IEnumerable<RemoteFeature> Configuration => [Config];

    public override bool IsAwaited => Config.IsAwaited;

    public override IEnumerable<BoardItemSetData> ReadItemSets() =>
        DailyChallengeConcept.ReadAll().Values.SelectMany(concept => concept.ItemSets.Values);

    public override void Start(MasterFeatureHandler features, BoardEntity player) =>
        features.StartHandler(new DailyChallengeHandlerManager(Config.Value));
}
