namespace RibbonRoom;

/// <summary>The daily challenge: a set of tasks for each day, and a track of rewards for the week.</summary>
public sealed class DailyChallengeFeature : GameFeature
{
    public static readonly RemoteFeature<DailyChallengeConfig> RemoteConfig = new("daily_challenge");

    public override IEnumerable<RemoteFeature> RemoteConfigs => [RemoteConfig];

    public override bool IsWaitingForConfig => RemoteConfig.IsUsingBuiltInFallback;

    public override IEnumerable<BoardItemSetData> ReadBuiltInItemSets() =>
        DailyChallengeContent.ReadAllChallenges().Values.SelectMany(challenge => challenge.ItemSets.Values);

    public override void StartHandlers(FeatureManager features, PlayerSave player) =>
        features.StartHandler(new DailyChallengeManager(RemoteConfig.Value));
}
