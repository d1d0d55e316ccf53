/*
 * Checks which background the loading screen gets and how often the seasonal picture is requested.
 * A local server answers with what _serverResponse holds and counts in _requestCount. The failure
 * tests share one course: spoil a step, see the built-in sprite, mend the step and see a second
 * request succeed.
 */
namespace Tests.PacksTests;

/// <summary>A season can have its own loading screen. Until it is downloaded, a built-in sprite is shown.</summary>
public sealed class SplashBackgroundTests : IDisposable
{
    private const string BackgroundUrl = "https://pictures.example/spring.png";

    private readonly HeadlessGame _game = new();
    private readonly SplashSceneData _splashData = new() { SplashScreenBackground = "coin" };
    /// <summary>
    /// Another sprite than the built-in "coin", so the two can be told apart.
    /// </summary>
    private HttpResponse _serverResponse = new(200) { Bytes = Sprite.Get("well").ToPng() };
    private int _requestCount;

    /// <summary>
    /// The field is read at each request, so a test changes the answer just by assigning it.
    /// </summary>
    public SplashBackgroundTests() => Http.AddLocalServer(BackgroundUrl, _ =>
        {
            _requestCount++;
            return _serverResponse;
        });

    private bool IsBackgroundSeasonal => _splashData.GetBackgroundSprite() != Sprite.Get("coin");

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheSeasonalBackgroundIsShownOnlyDuringTheSeason()
    {
        UpdateBackground(isDuringSeason: true);
        Assert.True(IsBackgroundSeasonal);
        UpdateBackground(isDuringSeason: false);
        Assert.False(IsBackgroundSeasonal);
    }

    [Fact]
    public void TheSeasonalBackgroundIsDownloadedOnlyOnce()
    {
        UpdateBackground(isDuringSeason: true);
        UpdateBackground(isDuringSeason: true);
        Assert.True(IsBackgroundSeasonal);
        // The picture is hidden now but stays stored, so its return needs no request.
        UpdateBackground(isDuringSeason: false);
        UpdateBackground(isDuringSeason: true);
        Assert.True(IsBackgroundSeasonal);
        Assert.Equal(1, _requestCount);
    }

    [Fact]
    public void ABackgroundIsDownloadedAgainAfterAServerError()
    {
        var image = _serverResponse;
        // The error carries a valid image, so only the status shows that it must not be used.
        _serverResponse = new(500) { Bytes = image.Bytes };
        UpdateBackground(isDuringSeason: true);
        Assert.False(IsBackgroundSeasonal);

        _serverResponse = image;
        AssertBackgroundIsDownloadedAgainAndShown();
    }

    [Fact]
    public void ABackgroundIsDownloadedAgainIfTheServerDidNotReturnAnImage()
    {
        var image = _serverResponse;
        // Here the status is good and only the content shows the failure.
        _serverResponse = new(200, "<html>Sign in to the hotel's network</html>");
        UpdateBackground(isDuringSeason: true);
        Assert.False(IsBackgroundSeasonal);

        _serverResponse = image;
        AssertBackgroundIsDownloadedAgainAndShown();
    }

    [Fact]
    public void ABackgroundIsDownloadedAgainIfItCouldNotBeWritten()
    {
        // A file with the name of the folder makes writing fail.
        var obstacle = PlayerDataFiles.GetPath("Downloads");
        File.WriteAllText(obstacle, "");
        UpdateBackground(isDuringSeason: true);
        Assert.False(IsBackgroundSeasonal);

        File.Delete(obstacle);
        AssertBackgroundIsDownloadedAgainAndShown();
    }

    [Fact]
    public void ABackgroundIsDownloadedAgainIfItsFileIsDamaged()
    {
        UpdateBackground(isDuringSeason: true);
        Assert.True(IsBackgroundSeasonal);

        // The picture has already been shown, so the next look must notice the damage on disk.
        // Single also makes sure that just one file was stored.
        File.WriteAllText(Directory.GetFiles(PlayerDataFiles.GetPath("Downloads")).Single(), "damaged");
        Assert.False(IsBackgroundSeasonal);
        AssertBackgroundIsDownloadedAgainAndShown();
    }

    private void AssertBackgroundIsDownloadedAgainAndShown()
    {
        UpdateBackground(isDuringSeason: true);
        Assert.True(IsBackgroundSeasonal);
        // One request came before the repair and one after it. A failure must neither stop the
        // second nor cause more.
        Assert.Equal(2, _requestCount);
    }

    private void UpdateBackground(bool isDuringSeason)
    {
        SplashSceneData.SaveSeasonalBackground(isDuringSeason, BackgroundUrl);
        // The download runs beside the game, which needs this second to finish it.
        _game.RunFor(1);
    }
}
