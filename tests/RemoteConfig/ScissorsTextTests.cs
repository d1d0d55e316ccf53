/*
 * Checks that two texts about the scissors name the number of pieces in the published config,
 * which has to be written before the start that loads it.
 */
namespace Tests.RemoteConfigTests;

public sealed class WordingTests : IDisposable
{
    private readonly ConfigBench _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(2, "two")]
    [InlineData(3, "three")]
    public void TheScissorsAreDescribedByThePiecesTheyCut(int pieces, string word)
    {
        _game.Publish(RemoteFeatures.Boosters.Key, new { AxeSplitCount = pieces });
        _game.Start();
        Assert.Contains(word, Localizer.GetText("key_booster_description1"));
        Assert.Contains(word, Localizer.GetText("TutorialStep48"));
        // This lookup skips the choice by number, so it gives "three" even for two pieces.
        Assert.Contains("three", Localizer.Instance.GetLocalizedStringWithoutLog("key_booster_description1"));
    }
}
