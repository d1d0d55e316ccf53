namespace Tests.PacksTests;

/// <summary>
/// The background of the loading screen can be downloaded for a season. Until it is available, a built-in sprite is shown.
/// </summary>
public sealed class SplashBackgroundTests : IDisposable
{
    private const string BackgroundUrl = "https://pictures.example/spring.png";

    private readonly HeadlessEngine _bench = new();
    private readonly SplashSceneData _splash = new() { SplashScreenBackground = "coin" };
    private HttpResponse _response = new(200) { Bytes = Sprite.Get("well").ToPng() };
    private int _requestCount;

    public SplashBackgroundTests() => Http.AddLocalServer(BackgroundUrl, _ =>
        {
            _requestCount++;
            return _response;
        });

    private bool IsSeasonal => _splash.GetBackgroundSprite() != Sprite.Get("coin");

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void TheSeasonalBackgroundIsShownOnlyDuringTheSeason()
    {
        UpdateBackground(isSeason: true);
        Assert.True(IsSeasonal);
        UpdateBackground(isSeason: false);
        Assert.False(IsSeasonal);
    }

    [Fact]
    public void TheSeasonalBackgroundIsDownloadedOnlyOnce()
    {
        UpdateBackground(isSeason: true);
        UpdateBackground(isSeason: true);
        Assert.True(IsSeasonal);
        UpdateBackground(isSeason: false);
        UpdateBackground(isSeason: true);
        Assert.True(IsSeasonal);
        Assert.Equal(1, _requestCount);
    }

    [Fact]
    public void ABackgroundIsDownloadedAgainAfterAServerError()
    {
        var image = _response;
        _response = new(500) { Bytes = image.Bytes };
        UpdateBackground(isSeason: true);
        Assert.False(IsSeasonal);

        _response = image;
        AssertSecondDownloadIsShown();
    }

    [Fact]
    public void ABackgroundIsDownloadedAgainIfTheResponseWasNoImage()
    {
        var image = _response;
        _response = new(200, "<html>Sign in to the hotel's network</html>");
        UpdateBackground(isSeason: true);
        Assert.False(IsSeasonal);

        _response = image;
        AssertSecondDownloadIsShown();
    }

    [Fact]
    public void ABackgroundIsDownloadedAgainIfItCouldNotBeWritten()
    {
        // A file with the name of the folder makes writing fail, as a full disk would.
        var obstacle = DataFiles.GetPath("Downloads");
        File.WriteAllText(obstacle, "");
        UpdateBackground(isSeason: true);
        Assert.False(IsSeasonal);

        File.Delete(obstacle);
        AssertSecondDownloadIsShown();
    }

    [Fact]
    public void ABackgroundIsDownloadedAgainIfItsFileIsDamaged()
    {
        UpdateBackground(isSeason: true);
        Assert.True(IsSeasonal);

        File.WriteAllText(Directory.GetFiles(DataFiles.GetPath("Downloads")).Single(), "damaged");
        Assert.False(IsSeasonal);
        AssertSecondDownloadIsShown();
    }

    private void AssertSecondDownloadIsShown()
    {
        UpdateBackground(isSeason: true);
        Assert.True(IsSeasonal);
        Assert.Equal(2, _requestCount);
    }

    private void UpdateBackground(bool isSeason)
    {
        SplashSceneData.SaveConceptSplash(isSeason, BackgroundUrl);
        _bench.RunFor(1);
    }
}
