namespace Tests.StartupTests;

public sealed class SaveVersionTests : IDisposable
{
    private const string NewerVersion = "99.0.0",
        OlderVersion = "4.3.0";

    /// <summary>The first versions did not save their number.</summary>
    private const string? MissingVersion = null;

    private const string PortraitPath = "Portraits/character_1.png",
        PortraitFileTextOfOtherVersion = "picture of the other version";

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ASaveWithUnknownDataOfANewerVersionIsBackedUpAndReportedOnce()
    {
        var save = StartWithSaveOfVersion(NewerVersion, hasUnknownField: true);
        Assert.Equal(nameof(NoticePopup), _game.PopupName);
        Assert.True(IsSaveBackedUp(save));

        _game.Restart();
        _game.RunFor(1);
        Assert.Equal("none", _game.PopupName);
    }

    [Fact]
    public void ASaveOfANewerVersionWithoutUnknownDataIsNotBackedUp() => AssertSaveIsNotBackedUp(NewerVersion, hasUnknownField: false);

    [Theory]
    [InlineData(OlderVersion)]
    [InlineData(MissingVersion)]
    public void ASaveOfAnOlderVersionIsNotBackedUpEvenIfItHasUnknownData(string? version) =>
        AssertSaveIsNotBackedUp(version, hasUnknownField: true);

    private void AssertSaveIsNotBackedUp(string? version, bool hasUnknownField)
    {
        var save = StartWithSaveOfVersion(version, hasUnknownField);
        Assert.Equal("none", _game.PopupName);
        Assert.False(IsSaveBackedUp(save));

        _game.Restart();
        _game.RunFor(1);
        Assert.Equal("none", _game.PopupName);
    }

    [Theory]
    [InlineData(NewerVersion)]
    [InlineData(OlderVersion)]
    [InlineData(MissingVersion)]
    public void CachedPicturesOfAnotherVersionAreDrawnAgain(string? version)
    {
        StartWithSaveOfVersion(version, hasUnknownField: false);
        Assert.NotEqual(PortraitFileTextOfOtherVersion, PlayerDataFiles.ReadText(PortraitPath));
    }

    /// <summary>Returns the compressed save.</summary>
    private string StartWithSaveOfVersion(string? version, bool hasUnknownField)
    {
        const int Coins = 222;
        _game.User.Coin = Coins;
        _game.Close();
        var save = HeadlessGamePlayExtensions.SavedPlayerJson;
        save["LastSaveVersion"] = version;
        if (hasUnknownField)
            save["User"]!["Mood"] = "sunny";
        var text = JsonUtils.Compress(save.ToString());
        KeyValueStore.SetString("enc_BoardController", text);
        KeyValueStore.Flush();
        PlayerDataFiles.WriteText(PortraitPath, PortraitFileTextOfOtherVersion);

        _game.Start();
        _game.RunFor(1);
        Assert.Equal(Coins, _game.User.Coin);
        return text;
    }

    private static bool IsSaveBackedUp(string save) =>
        PlayerDataFiles
            .ListFileNames(PlayerDataFiles.DamagedFilesFolder)
            .Any(name => PlayerDataFiles.ReadText($"{PlayerDataFiles.DamagedFilesFolder}/{name}")!.Contains(save));

    [Fact]
    public void TheLevelAtTheFirstStartOfAVersionIsSaved()
    {
        const int LevelAtFirstStart = 5,
            LevelAtSecondStart = 9;
        _game.User.VersionEntryLevelList.Clear();
        _game.User.Level = LevelAtFirstStart;
        _game.Restart();
        _game.User.Level = LevelAtSecondStart;
        _game.Restart();
        Assert.Equal(LevelAtFirstStart, Assert.Single(_game.User.VersionEntryLevelList).Level);
    }
}
