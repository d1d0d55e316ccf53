/*
 * Publishes a number of pieces, loads the config without the game and looks for the matching word
 * in the booster's description and a tutorial text. The value must be published before the load,
 * because the texts are read right after it.
 */
namespace Tests.RemoteConfigTests;

public sealed class ScissorsBoosterTextTests : IDisposable
{
    private readonly RemoteConfigTestEnvironment _remoteConfig = new();

    public void Dispose() => _remoteConfig.Dispose();

    [Theory]
    [InlineData(2, "two")]
    [InlineData(3, "three")]
    public void ScissorsTextsShowTheConfiguredNumberOfPieces(int pieces, string expectedWord)
    {
        _remoteConfig.PublishConfigValue(RemoteFeatures.Boosters.Key, new { AxeSplitCount = pieces });
        _remoteConfig.RestartAndMeasureConfigLoadSeconds();
        Assert.Contains(expectedWord, Localizer.GetText("key_booster_description1"));
        Assert.Contains(expectedWord, Localizer.GetText("TutorialStep48"));
        // GetText uses another key for two pieces, because this text always says "three".
        Assert.Contains("three", Localizer.Instance.GetLocalizedStringWithoutLogging("key_booster_description1"));
    }
}
