using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

/// <summary>Each JSON file of the content is parsed once for all callers.</summary>
public sealed class ContentJsonCacheTests : IDisposable
{
    private readonly ContentFolderCopy _content = new();

    public void Dispose() => _content.Dispose();

    [Fact]
    public void ChangingACopyOfAJsonTreeLeavesTheSharedOneUnchanged()
    {
        const string File = "defaults/one.json";
        _content.WriteFile(File, "{ Day: '2020-01-02T03:04:05' }");
        var shared = Assets.ReadJsonTree(File);
        Assert.Same(shared, Assets.ReadJsonTree(File));

        // JSON.NET adds a copy, because the shared tree already has a parent.
        var copy = new JObject { ["Taken"] = shared }["Taken"]!;
        copy["Day"] = "another";
        Assert.Equal("2020-01-02T03:04:05", (string?)shared["Day"]);
    }

    [Fact]
    public void AChangedJsonFileIsReadAgain()
    {
        const string File = "defaults/one.json";
        _content.WriteFile(File, "{ Day: 'first' }");
        Assert.Equal("first", (string?)Assets.ReadJsonTree(File)["Day"]);

        _content.WriteFile(File, "{ Day: 'second' }");
        // Two quick changes could get the same file time.
        System.IO.File.SetLastWriteTimeUtc(Assets.GetPath(File), DateTime.UtcNow.AddMinutes(1));
        Assert.Equal("second", (string?)Assets.ReadJsonTree(File)["Day"]);
    }

    [Fact]
    public void ADerivedConfigDoesNotChangeItsBaseConfig()
    {
        foreach (var profile in LocalConfigProfile.ProfileNames)
        foreach (var (key, (feature, _)) in new LocalConfigProfile(profile).ConfigDefinitionsByKey)
        {
            RemoteValueReader.FillMissingConfigValues(key, feature.SelectToken("Rules[0].Force") ?? new JObject());
            OverwriteValuesOfConfigDerivedFrom(key, "{}");
            // The missing values of a disabled config come from the default profile. Some features have "Disable" in their main config.
            OverwriteValuesOfConfigDerivedFrom(key, "{ Disable: true }");
            OverwriteValuesOfConfigDerivedFrom(key, "{ MainConfig: { Disable: true } }");
        }

        // Values shared with a derived config would now be zero.
        foreach (var file in Assets.ListFiles("service", "*.json").Concat(Assets.ListFiles("defaults", "*.json")))
            Assert.True(JToken.DeepEquals(ConfigJsonConverter.Parse(Assets.ReadText(file)), Assets.ReadJsonTree(file)), file);

        static void OverwriteValuesOfConfigDerivedFrom(string key, string publishedConfig)
        {
            var derivedConfig = (JObject)RemoteValueReader.FillMissingConfigValues(key, JObject.Parse(publishedConfig));
            derivedConfig.Descendants().OfType<JValue>().ToList().ForEach(value => value.Value = 0);
        }
    }
}
