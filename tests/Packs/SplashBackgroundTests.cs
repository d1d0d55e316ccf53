namespace Tests.PacksTests;

/// <summary>The picture behind the loading bar may come from the web. Until it is here, and whenever it cannot be shown, the game's own stands in.</summary>
public sealed class SeasonalSplashTests : IDisposable
{
    private const string Address = "https://pictures.example/spring.png";

    private readonly HeadlessEngine _bench = new();
    private readonly SplashSceneData _splash = new() { SplashScreenBackground = "coin" };
    private HttpResponse _answer = new(200) { Bytes = Sprite.Get("well").ToPng() };
    private int _questions;

    public SeasonalSplashTests() => Http.AddLocalServer(Address, _ =>
        {
            _questions++;
            return _answer;
        });

    private bool IsSeasonal => _splash.GetBackgroundSprite() != Sprite.Get("coin");

    public void Dispose() => _bench.Dispose();

    [Fact]
    public void ItIsFetchedOnceAndShownForAsLongAsItsSeasonLasts()
    {
        Assert.Equal([true, true, false, true], new[] { true, true, false, true }.Select(Remember));
        Assert.Equal(1, _questions);
    }

    [Theory]
    [InlineData("error")]
    [InlineData("no picture")]
    [InlineData("full disk")]
    [InlineData("spoilt")]
    public void WhatCannotBeShownIsFetchedAnew(string fault)
    {
        var picture = _answer;
        // A file in the place of the folder stands in for a disk that takes nothing.
        var folder = DataFiles.GetPath("Downloads");
        _answer =
            fault == "error" ? new(500) { Bytes = picture.Bytes }
            : fault == "no picture" ? new(200, "<html>Sign in to the hotel's network</html>")
            : picture;
        if (fault == "full disk")
            File.WriteAllText(folder, "");
        Assert.Equal(fault == "spoilt", Remember(isWanted: true));
        if (fault == "full disk")
            File.Delete(folder);
        if (fault == "spoilt")
        {
            File.WriteAllText(Directory.GetFiles(folder).Single(), "spoilt");
            Assert.False(IsSeasonal);
        }
        _answer = picture;
        Assert.True(Remember(isWanted: true));
        Assert.Equal(2, _questions);
    }

    private bool Remember(bool isWanted)
    {
        SplashSceneData.SaveConceptSplash(isWanted, Address);
        _bench.RunFor(1);
        return IsSeasonal;
    }
}
