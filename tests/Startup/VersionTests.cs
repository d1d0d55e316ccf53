/*
 * Checks how the game treats a save written by another version, and that the first level played in
 * a version is noted only once. The first test closes the game, changes the stored save by hand
 * and starts again. The coins must survive in all cases, while a backup and a notice are expected
 * only for a newer version with an unknown field.
 */
using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

/// <summary>Saves that were last written by another version of the game.</summary>
public sealed class VersionTests : IDisposable
{
    private const string PortraitPath = "Portraits/character_1.png";

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Neither condition is enough alone: a newer version without unknown data and an older version
    /// with it both load without a notice.
    /// </summary>
    [Theory]
    [InlineData("99.0.0", true, true)]
    [InlineData("99.0.0", false, false)]
    [InlineData("4.3.0", true, false)]
    [InlineData(null, true, false)]
    public void ASaveWithDataOfANewerVersionIsBackedUpAndReported(string? version, bool hasUnknownField, bool isBackedUp)
    {
        const int Coins = 222;
        _game.User.Coin = Coins;
        // Closing comes first, so that the coins are in the stored save and the running game
        // cannot overwrite the edited text.
        _game.Close();
        var save = JObject.Parse(JsonUtils.Decompress(Store.GetString("enc_BoardController")));
        save["LastSaveVersion"] = version;
        if (hasUnknownField)
            save["User"]!["Mood"] = "sunny";
        // Kept for the check below, which looks for exactly this text in the backup.
        var text = JsonUtils.Compress(save.ToString());
        Store.SetString("enc_BoardController", text);
        Store.Flush();
        DataFiles.WriteText(PortraitPath, "as it was drawn then");

        _game.Start();
        _game.RunFor(1);

        Assert.Equal(Coins, _game.User.Coin);
        Assert.Equal(isBackedUp ? nameof(NoticePopup) : "none", _game.PopupName);
        // The backup is found by its contents, so its file name does not matter.
        Assert.Equal(
            isBackedUp,
            DataFiles
                .ListFileNames(DataFiles.DamagedFilesFolder)
                .Any(name => DataFiles.ReadText($"{DataFiles.DamagedFilesFolder}/{name}")!.Contains(text))
        );
        // Cached pictures of another version are drawn again.
        Assert.NotEqual("as it was drawn then", DataFiles.ReadText(PortraitPath));

        // The notice is shown only once.
        _game.Restart();
        _game.RunFor(1);
        Assert.Equal("none", _game.PopupName);
    }

    [Fact]
    public void TheLevelAtTheFirstStartOfAVersionIsSaved()
    {
        _game.User.VersionEntryLevelList.Clear();
        // Both starts happen in the same version. The first one notes level 5, and the second, at
        // level 9, must neither add an entry nor replace the first.
        foreach (var level in new[] { 5, 9 })
        {
            _game.User.Level = level;
            _game.Restart();
        }
        Assert.Equal(5, Assert.Single(_game.User.VersionEntryLevelList).Level);
    }
}
