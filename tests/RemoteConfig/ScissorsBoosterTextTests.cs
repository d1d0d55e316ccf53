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
        // If the scissors make two pieces, GetText returns the text of an alternative key. The text of the key itself always says "three".
        Assert.Contains("three", Localizer.Instance.GetLocalizedStringWithoutLogging("key_booster_description1"));
    }
}
