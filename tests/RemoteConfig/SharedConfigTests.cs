/*
 * Each test publishes an altered config, starts the game with all features enabled and then
 * compares the JSON of each config's value with that of a newly evaluated one. A difference means
 * that something wrote to the shared object. The altered configs are there to lead features into
 * cases where they might be tempted to adjust what they read.
 */
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

/// <summary>All readers share the objects of the remote configs, so no feature may change them.</summary>
public sealed class SharedConfigTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    /// <summary>
    /// Runs before each test, because xUnit creates a new instance for each, and so before the game
    /// starts.
    /// </summary>
    public SharedConfigTests() => HeadlessGame.EnableGameFeatures([.. FeatureList.AllFeatures.Select(feature => feature.Name)]);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void FeaturesWithEventRunsInTheCalendarChangeNoConfig()
    {
        Publish(DailyChallengeFeature.RemoteConfig.Key, ReadDefaultConfig(DailyChallengeFeature.RemoteConfig.Key, challenge =>
            {
                foreach (var task in challenge.SelectTokens("DayConfigDictionary.*[*].ExtraTaskConfigList[*]"))
                    task["IsExtraTask"] = false;
            }));
        StartGameAndAssertThatNoConfigChanges();
    }

    [Fact]
    public void AnAlbumWithoutSeasonsInTheCalendarChangesNoConfig()
    {
        // The clone keeps the removal below out of the built-in JSON.
        var calendar = (JObject)RemoteFeatures.FeatureCalendar.BuiltInJson.DeepClone();
        calendar.Remove("CardCollectionCycle");
        Publish(RemoteFeatures.FeatureCalendar.Key, calendar);
        Publish(CardAlbumFeature.RemoteConfig.Key, ReadDefaultConfig(CardAlbumFeature.RemoteConfig.Key, config =>
            {
                // The end lies one week ahead, so the album has not expired when the game starts.
                var album = config["Collections"]![0]!;
                (album["AddressableLabel"], album["EndTime"]) = (
                    "gossip",
                    DateUtils.GetCurrentUnixMilliseconds() + FeatureCalendar.MsPerWeek
                );
                // The album's content has fewer pages than this config.
                var pages = (JArray)album["Categories"]!;
                pages.Add(pages[0].DeepClone());
            }));
        StartGameAndAssertThatNoConfigChanges();
    }

    private void StartGameAndAssertThatNoConfigChanges()
    {
        _game.StartAtLevel(30);
        // Without a running challenge and album, the comparison below would pass without having
        // tested them.
        Assert.NotNull(DailyChallengeManager.Current?.CurrentDayHandler);
        Assert.NotNull(CardAlbumManager.Current?.CurrentAlbum);
        var changedConfigs = AllRemoteFeatures.List.Where(HasChanged).Select(config => config.Key);
        Assert.Empty(changedConfigs);
    }

    private void Publish(string configKey, JToken value) => _game.StartFakeOnlineServices().PublishRemoteFeature(configKey, value);

    private static JObject ReadDefaultConfig(string configKey, Action<JObject> change)
    {
        // The file is parsed anew on each call, so the caller may change the result freely.
        var config = (JObject)JObject.Parse(Assets.ReadText($"service/default/{configKey}.json"))["Rules"]![0]!["Force"]!;
        change(config);
        return config;
    }

    /// <summary>
    /// The list does not give the type argument, so dynamic lets the runtime find T.
    /// </summary>
    private static bool HasChanged(RemoteFeature config) => IsDifferentFromPublishedValue((dynamic)config);

    private static bool IsDifferentFromPublishedValue<T>(RemoteFeature<T> config)
        where T : new()
    {
        // Evaluating again gives a value to compare with the one in use. A wrapper is replaced by
        // its content first, and a config without a published value counts as unchanged.
        var published = config.FindActiveValue(evaluateAgain: true);
        if (published is IRemoteConfig replaceable)
            published = (T?)replaceable.Value;
        return published is not null && JsonConvert.SerializeObject(config.Value) != JsonConvert.SerializeObject(published);
    }
}
