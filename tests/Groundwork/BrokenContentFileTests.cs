namespace Tests.GroundworkTests;

/// <summary>A file of the content that was damaged, for example when the player's disk was full during the installation.</summary>
public sealed class BrokenContentFileTests : IDisposable
{
    private const string FileName = "rewards/sprites.json";

    private readonly HeadlessGame _game = new();
    private readonly ContentFolderCopy _content = new();

    public void Dispose()
    {
        _content.Dispose();
        _game.Dispose();
    }

    [Theory]
    [InlineData("incomplete", """{"BoosterSprites": {"1": "booster""")]
    [InlineData("not an object", "5")]
    [InlineData("empty", "")]
    public void ABrokenFileIsLoggedAsAnErrorWithItsNameAndNotRead(string damage, string text)
    {
        _game.ExpectedErrorText = FileName;
        _content.WriteFile(FileName, text);

        Assert.Null(JsonUtils.DeserializeContentFile<RewardSpriteOverrides>("rewards/sprites"));

        _game.RunFrames();
        Assert.True(_game.LoggedExpectedErrors.Count == 1, damage);
    }

    [Fact]
    public void AMissingFileIsNoError()
    {
        File.Delete(Path.Combine(_content.FolderPath, FileName));

        Assert.Null(JsonUtils.DeserializeContentFile<RewardSpriteOverrides>("rewards/sprites"));

        // A logged error would fail the test here.
        _game.RunFrames();
    }

    [Theory]
    [InlineData("daily/album.json")]
    [InlineData("rewards/animation.json")]
    [InlineData("service/default/qr_offers.json")]
    [InlineData("tasks/story.json")]
    public void TheGameCanBePlayedWithABrokenFile(string fileName)
    {
        _game.ExpectedErrorText = fileName;
        CutInHalf(fileName);

        _game.Start();
        _game.Drag("1,5", "2,5");
        _game.RunFor(1);

        Assert.NotEmpty(_game.LoggedExpectedErrors);
        Assert.Null(_game.FindItem(1, 5));
    }

    /// <summary>Files that the game needs are read by other methods, whose exceptions also name the file.</summary>
    [Theory]
    [InlineData("makeover/wardrobe.json")]
    [InlineData("items/chains.json")]
    [InlineData("board/main-board.json")]
    public void TheErrorThatEndsTheGameNamesTheBrokenFile(string fileName)
    {
        CutInHalf(fileName);

        Assert.Contains(fileName, Assert.ThrowsAny<Exception>(() => _game.Start()).Message);
    }

    private void CutInHalf(string fileName)
    {
        string text = Assets.ReadText(fileName);
        _content.WriteFile(fileName, text[..(text.Length / 2)]);
    }
}
