/*
 * Checks that parsed records can be shared: repeated reads give the same tree, a changed file
 * gives a new one, and edits to anything built from a record do not reach it.
 */
using Newtonsoft.Json.Linq;
using Tests.EngineTests;

namespace Tests.RemoteConfigTests;

/// <summary>Each file of records is parsed once, for all who read it.</summary>
public sealed class SharedRecordTests : IDisposable
{
    private readonly ContentCopy _content = new();

    public void Dispose() => _content.Dispose();

    [Fact]
    public void WhoeverTakesARecordInHasACopyAndAChangedFileIsReadAnew()
    {
        const string File = "defaults/one.json";
        _content.Write(File, "{ Day: '2020-01-02T03:04:05' }");
        var first = Assets.Tree(File);
        Assert.Same(first, Assets.Tree(File));
        // Json.NET copies a token on insertion if it already has a parent, so this edit must land
        // in the copy.
        new JObject { ["Taken"] = first }["Taken"]!["Day"] = "another";
        // This also shows that the date stayed text: a parsed date would be converted to a string
        // in another format.
        Assert.Equal("2020-01-02T03:04:05", (string?)first["Day"]);

        _content.Write(File, "{ Day: 'never' }");
        // Moves the time clearly past that of the first write, which may have been only moments
        // ago.
        System.IO.File.SetLastWriteTimeUtc(Assets.PathOf(File), DateTime.UtcNow.AddMinutes(1));

        Assert.Equal("never", (string?)Assets.Tree(File)["Day"]);
    }

    /// <summary>One profile changes a few members of what others deliver, and what a delivered record leaves out is taken from the built-in one.</summary>
    [Fact]
    public void RecordsMadeFromOthersLeaveThoseAsTheyAre()
    {
        foreach (var profile in ConfigPack.Profiles)
        foreach (var (key, (record, _)) in new ConfigPack(profile).Features)
        {
            // The result is not needed here, only the proof that making it leaves its sources
            // alone. The results below are overwritten with zeros, which would show up in any
            // shared part.
            RemoteFeatures.Complete(key, record.SelectToken("Rules[0].Force") ?? new JObject());
            foreach (var delivered in (string[])["{}", "{ Disable: true }", "{ MainConfig: { Disable: true } }"])
                ((JObject)RemoteFeatures.Complete(key, JObject.Parse(delivered)))
                    .Descendants()
                    .OfType<JValue>()
                    .ToList()
                    .ForEach(value => value.Value = 0);
        }

        foreach (var file in Assets.List("service", "*.json").Concat(Assets.List("defaults", "*.json")))
            Assert.True(JToken.DeepEquals(ConfigJson.Parse(Assets.Text(file)), Assets.Tree(file)), file);
    }
}
