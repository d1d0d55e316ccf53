/*
 * Checks how the game treats a save that another version wrote: when it is backed up and reported,
 * that cached pictures are redrawn, and that a failed load does not destroy it. WriteSaveOfVersion
 * closes the running game, edits its saved JSON and stores it again. StartWithSaveOfVersion also
 * plants a false portrait file, starts the game and confirms that the save was read. A last test
 * covers the list of levels at which versions were first started.
 */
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

        // The second start reads a save that this version has written itself, so the notice must
        // not come again.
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

    /// <summary>
    /// Starts twice, because a notice could also appear only at the second start.
    /// </summary>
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
        // The planted text is no picture, so any redrawing replaces it.
        Assert.NotEqual(PortraitFileTextOfOtherVersion, PlayerDataFiles.ReadText(PortraitPath));
    }

    /// <summary>A game that starts without a save would write a new one over it.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(int.MaxValue)]
    public void AnErrorWhileTheSaveIsLoadedDoesNotReplaceIt(int failingLoadCount)
    {
        const int Coins = 222;
        WriteSaveOfVersion(NewerVersion, hasUnknownField: true, Coins);
        _game.ExpectedErrorText = "the save cannot be loaded now";
        // The writer is shared by the whole process, so it is kept here and put back before the
        // last start.
        var writer = Log.LogWriter;
        Log.LogWriter = (level, text) =>
        {
            writer(level, text);
            // Throwing from the log call makes the load fail at the point where unknown data is
            // reported. The counter goes down only for that message: with 1 the first load fails
            // and a later one succeeds, with int.MaxValue every attempt fails.
            if (text.Contains("this version cannot read all of it") && failingLoadCount-- > 0)
                throw new InvalidOperationException("the save cannot be loaded now");
        };
        GameBoot.StartGame();
        _game.RunFor(20);
        _game.Close();
        Log.LogWriter = writer;
        _game.ExpectedErrorText = null;

        _game.Start();
        // A new game written over the save would not have these 222 coins.
        Assert.Equal(Coins, _game.User.Coin);
    }

    /// <summary>Returns the compressed save.</summary>
    private string StartWithSaveOfVersion(string? version, bool hasUnknownField)
    {
        const int Coins = 222;
        var text = WriteSaveOfVersion(version, hasUnknownField, Coins);
        PlayerDataFiles.WriteText(PortraitPath, PortraitFileTextOfOtherVersion);

        _game.Start();
        _game.RunFor(1);
        // Shows that the edited save was loaded; otherwise the later checks would say nothing
        // about its version.
        Assert.Equal(Coins, _game.User.Coin);
        return text;
    }

    private string WriteSaveOfVersion(string? version, bool hasUnknownField, int coins)
    {
        // The coins are set before Close, which writes the save that is edited next. Editing while
        // the game runs would risk that its own save replaces the result.
        _game.User.Coin = coins;
        _game.Close();
        var save = HeadlessGamePlayExtensions.SavedPlayerJson;
        // A null version leaves the property in place with a JSON null.
        save["LastSaveVersion"] = version;
        if (hasUnknownField)
            save["User"]!["Mood"] = "sunny";
        var text = JsonUtils.Compress(save.ToString());
        KeyValueStore.SetString("enc_BoardController", text);
        KeyValueStore.Flush();
        return text;
    }

    /// <summary>
    /// Looks for the compressed text inside each file of the folder, so a backup may hold other
    /// text around it.
    /// </summary>
    private static bool IsSaveBackedUp(string save) =>
        PlayerDataFiles
            .ListFileNames(PlayerDataFiles.DamagedFilesFolder)
            .Any(name => PlayerDataFiles.ReadText($"{PlayerDataFiles.DamagedFilesFolder}/{name}")!.Contains(save));

    [Fact]
    public void TheLevelAtTheFirstStartOfAVersionIsSaved()
    {
        const int LevelAtFirstStart = 5,
            LevelAtSecondStart = 9;
        // The game has already started once in the field initializer, so the list is emptied
        // first. The first restart then notes level 5, and the second, at level 9, must neither
        // add an entry nor change that one.
        _game.User.VersionEntryLevelList.Clear();
        _game.User.Level = LevelAtFirstStart;
        _game.Restart();
        _game.User.Level = LevelAtSecondStart;
        _game.Restart();
        Assert.Equal(LevelAtFirstStart, Assert.Single(_game.User.VersionEntryLevelList).Level);
    }
}
