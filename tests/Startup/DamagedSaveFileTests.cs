/*
 * Damages the save files of a headless game, restarts it and checks what is rescued. The coins
 * tell the copies apart: after SetCoinsAndSave with 111 and then 222, the previous file holds 111
 * and the latest 222, so the balance after the restart shows which copy was used.
 * AssertPreviousCopyReplacesDamagedFile spoils the latest file or its player entry as a whole,
 * while RestartWithChangedSave unpacks that entry and edits parts of it.
 * AssertSaveIsRecoveredWithCoins then goes through the recovery popup. Three further tests cover
 * saving on closing, moving an item and locking the data folder.
 */
using Newtonsoft.Json.Linq;
using static Tests.ItemCodes;

namespace Tests.StartupTests;

public sealed class DamagedSaveFileTests : IDisposable
{
    private const string EmptySave = "{}";

    private const string PlayerSaveEntryName = "enc_BoardController";

    private const int CoinsInPreviousSave = 111,
        CoinsInLatestSave = 222;

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so no case sees the game of
    /// another.
    /// </summary>
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ACutOffSaveFileIsBackedUpAndReplacedByThePreviousCopy() =>
        AssertPreviousCopyReplacesDamagedFile(store =>
        {
            // The range throws if the text is shorter than 200 characters. The cut drops the
            // closing brace, so the file is no longer valid JSON.
            var firstPart = store.ToString()[..200];
            return (DamagedFile: firstPart, BackedUpText: firstPart);
        });

    [Theory]
    [InlineData("unreadable")]
    [InlineData(EmptySave)]
    public void ASaveWithoutThePlayersDataIsBackedUpAndReplacedByThePreviousCopy(string playersData) =>
        AssertPreviousCopyReplacesDamagedFile(store =>
        {
            // The two cases fail at different steps: "unreadable" is stored without going through
            // Compress, while the packed "{}" can be unpacked but holds no player's data.
            var savedText = playersData == EmptySave ? JsonUtils.Compress(EmptySave) : playersData;
            store[PlayerSaveEntryName] = savedText;
            return (DamagedFile: store.ToString(), BackedUpText: savedText);
        });

    /// <param name="damage">
    /// Gets the content of the latest file, and returns its damaged text and the part that the backup must contain.
    /// </param>
    private void AssertPreviousCopyReplacesDamagedFile(Func<JObject, (string DamagedFile, string BackedUpText)> damage)
    {
        SetCoinsAndSave(CoinsInPreviousSave);
        SetCoinsAndSave(CoinsInLatestSave);
        var path = PlayerDataFiles.GetPath(KeyValueStore.FileName);
        var (damagedFile, backedUpText) = damage(JObject.Parse(File.ReadAllText(path)));
        // The damaged text is written before the crash ends the running game, so the test requests
        // no save that could replace it.
        File.WriteAllText(path, damagedFile);
        // The last good copy must survive a second crash too.
        _game.SimulateCrash();
        // This write comes before the game starts and reads the player's data. If it pushed the
        // damaged latest file into the place of the previous one, the copy with 111 coins would be
        // lost and the next assertion would fail.
        KeyValueStore.SetString("early", "flush");
        KeyValueStore.Flush();
        _game.Start();
        Assert.Equal(CoinsInPreviousSave, _game.User.Coin);
        _game.CrashAndRestart();
        Assert.Equal(CoinsInPreviousSave, _game.User.Coin);

        var backups = Directory.GetFiles(PlayerDataFiles.GetPath(PlayerDataFiles.DamagedFilesFolder)).Select(File.ReadAllText);
        Assert.Contains(backups, text => text.Contains(backedUpText));
    }

    [Fact]
    public void ClosingTheGameSavesChangesThatRequestedNoSave()
    {
        _game.RunFor(1);
        const int AddedCoins = 222;
        _game.User.Coin += AddedCoins;
        // Kept in a local, because after the restart the user's data is what was read from disk.
        var coins = _game.User.Coin;
        _game.Restart();
        Assert.Equal(coins, _game.User.Coin);
    }

    [Fact]
    public void AnItemMovedIntoTheInventoryIsNotAlsoSavedOnTheBoard()
    {
        _game.RunFor(1);
        var save = _game.GameRoot.PlayerSave;
        var place = save.Positions.First(position => position.FindAccessibleItem() != null);

        save.Inventory.AddToInventory(place.Item!);
        // A save at this moment would contain the item twice.
        place.RemoveItemAndItemUnderCloud();
        // The test requests no save, so the move itself has to lead to one within these 0.2
        // seconds of game time.
        _game.RunFor(0.2f);

        var saved = StoredSaves.LoadSave<PlayerSave>(SaveKeys.Player)!;
        Assert.Single(saved.Inventory.InventoryItems);
        // The loaded save consists of other objects than the live one, so the place is found by
        // its index in the live list.
        Assert.Null(saved.Positions[save.Positions.IndexOf(place)].Item);
    }

    [Fact]
    public void ADataFolderCanBeLockedByOneGameOnly()
    {
        using (var first = DataFolderLock.TryLock(PlayerDataFiles.Folder))
        {
            Assert.NotNull(first);
            // The second attempt comes from the same process and must still get null while the
            // first lock is held.
            Assert.Null(DataFolderLock.TryLock(PlayerDataFiles.Folder));
        }
        // The first lock has been released, so the next game can lock the folder.
        using var next = DataFolderLock.TryLock(PlayerDataFiles.Folder);
        Assert.NotNull(next);
    }

    [Theory]
    [InlineData("Positions")]
    [InlineData("Meta")]
    [InlineData("Settings")]
    [InlineData("Inventory")]
    [InlineData("BoardTask")]
    [InlineData("User.ActiveRewards")]
    [InlineData("User.Boosters")]
    public void ASaveWithAMissingPartStillStarts(string part)
    {
        SetCoinsAndSave(CoinsInLatestSave);
        // The part is taken from both copies, so there is no complete one to fall back on, and the
        // coins of the latest save must survive the gap.
        RestartWithChangedSave(save => save.SelectToken(part)!.Replace(JValue.CreateNull()), changesBothCopies: true);
        AssertSaveIsRecoveredWithCoins(CoinsInLatestSave);
    }

    /// <summary>No player has level 0, so it stands for a missing level.</summary>
    [Theory]
    [InlineData("Inventory", null)]
    [InlineData("User.Level", 0)]
    public void ACompletePreviousCopyIsPreferredToAnIncompleteSave(string part, int? missingValue)
    {
        SetCoinsAndSave(CoinsInPreviousSave);
        SetCoinsAndSave(CoinsInLatestSave);
        // A null argument becomes a JSON null, and 0 a plain number. The previous file stays
        // complete, so the game has to go back to 111 coins rather than play on with 222 and a
        // gap.
        RestartWithChangedSave(save => save.SelectToken(part)!.Replace(new JValue(missingValue)), changesBothCopies: false);
        AssertSaveIsRecoveredWithCoins(CoinsInPreviousSave);
    }

    [Fact]
    public void SmallMissingPartsAreRestoredFromThePreviousCopy()
    {
        const int Boosters = 5,
            SeenClips = 7;
        (_game.User.Boosters[1].BoosterCount, _game.User.RewardedAdEntity.ClipsSeen) = (Boosters, SeenClips);
        // Both saves contain the 5 boosters and 7 clips, so the previous file can supply what is
        // taken from the latest one.
        SetCoinsAndSave(CoinsInPreviousSave);
        SetCoinsAndSave(CoinsInLatestSave);
        RestartWithChangedSave(
            save =>
            {
                save["User"]!["Boosters"]![1] = JValue.CreateNull();
                // A JProperty does not allow its value to be removed, so the property itself,
                // which is the value's parent, is taken out.
                save["User"]!["RewardedAdEntity"]!.Parent!.Remove();
            },
            changesBothCopies: false
        );
        // Unlike a missing inventory or level, these gaps do not cost the newer coins: 222 stays,
        // and the gaps alone are filled from the older copy.
        Assert.Equal(CoinsInLatestSave, _game.User.Coin);
        Assert.Equal(Boosters, _game.User.Boosters[1].BoosterCount);
        Assert.Equal(SeenClips, _game.User.RewardedAdEntity.ClipsSeen);
    }

    [Fact]
    public void NullEntriesInListsAreRemoved()
    {
        // Empty lists are skipped when the nulls are inserted, so ActiveRewards needs an entry to
        // take part in the test.
        _game.User.AddWonItem(MakeupSetId, 2, "");
        var won = _game.User.ActiveRewards.Count;
        SetCoinsAndSave(CoinsInLatestSave);
        RestartWithChangedSave(
            save =>
            {
                // These two lists get a null in place of an entry, so their length and the indexes
                // of their other entries stay the same.
                save["Positions"]![3] = JValue.CreateNull();
                save["User"]!["Boosters"]![0] = JValue.CreateNull();
                // In other lists, a null is inserted as the first entry.
                foreach (
                    var list in save.Descendants()
                        .OfType<JArray>()
                        .Where(list => list.Path is not ("Positions" or "User.Boosters"))
                        .ToList()
                )
                    if (list.Count > 0 && list[0] is JObject)
                        list.AddFirst(JValue.CreateNull());
            },
            changesBothCopies: true
        );
        Assert.Equal(won, _game.User.ActiveRewards.Count);
        // Some lists contain structs, which cannot be null, so the save counts as damaged.
        AssertSaveIsRecoveredWithCoins(CoinsInLatestSave);
    }

    [Fact]
    public void AnUnreadableValueLeavesTheRestOfTheSaveIntact()
    {
        const int Level = 12;
        _game.User.Level = Level;
        // The check at the end compares the name of the open popup, so no introduction may be open
        // in its place.
        _game.SkipIntroductionPopups();
        SetCoinsAndSave(CoinsInLatestSave);
        RestartWithChangedSave(
            save =>
            {
                save["User"]!["NextEnergyUpdatesAt"] = "soon";
                save["Positions"]![20]!["Item"] = "a comb";
            },
            changesBothCopies: true
        );
        Assert.Equal(Level, _game.User.Level);
        AssertSaveIsRecoveredWithCoins(CoinsInLatestSave);
    }

    [Fact]
    public void ThePlayersDataIsReadEvenIfOtherPartsOfItsFilesAreDamaged()
    {
        SetCoinsAndSave(CoinsInLatestSave);
        // The running game has to end before its files are edited, or a later save could replace
        // the edited text.
        _game.SimulateCrash();
        // Without this quotation mark, neither file is valid JSON.
        foreach (var path in new[] { KeyValueStore.FileName, KeyValueStore.PreviousFileName }.Select(PlayerDataFiles.GetPath))
            File.WriteAllText(path, File.ReadAllText(path).Replace("\"service_profile\"", "xservice_profile\""));
        // Only a new process reads the damaged files.
        _game.SimulateCrash();
        _game.Start();
        AssertSaveIsRecoveredWithCoins(CoinsInLatestSave);
        Assert.Equal(2, Directory.GetFiles(PlayerDataFiles.GetPath(PlayerDataFiles.DamagedFilesFolder)).Length);
    }

    private void SetCoinsAndSave(int coins)
    {
        _game.User.Coin = coins;
        _game.GameRoot.SaveStore.SaveToDiskNow();
    }

    /// <summary>Also checks that the popup opens only once.</summary>
    private void AssertSaveIsRecoveredWithCoins(int coins)
    {
        _game.RunFor(1);
        Assert.Equal((coins, nameof(RecoveredSavePopup)), (_game.User.Coin, _game.PopupName));
        _game.Tap("RecoveredSavePopup/GreenButton");
        _game.RunFor(1);
        // The merge shows that the recovered board can still be played. It must not change the
        // coins, which are compared again after the restart.
        _game.MergeTwoItems();
        _game.Restart();
        _game.RunFor(1);
        Assert.Equal((coins, "none"), (_game.User.Coin, _game.PopupName));
    }

    /// <summary>
    /// Edits the stored save between two runs of the game. The action changes the unpacked save in
    /// place, and the result is packed again into the same entry, so the other entries of the store
    /// keep their content.
    /// </summary>
    private void RestartWithChangedSave(Action<JObject> changeSave, bool changesBothCopies)
    {
        _game.SimulateCrash();
        foreach (
            var name in changesBothCopies ? new[] { KeyValueStore.FileName, KeyValueStore.PreviousFileName } : [KeyValueStore.FileName]
        )
        {
            var path = PlayerDataFiles.GetPath(name);
            var store = JObject.Parse(File.ReadAllText(path));
            // A copy without the player's entry has nothing to change and stays as it is.
            if (store[PlayerSaveEntryName] is not { } packed)
                continue;
            var save = JObject.Parse(JsonUtils.Decompress((string)packed!));
            changeSave(save);
            store[PlayerSaveEntryName] = JsonUtils.Compress(save.ToString());
            File.WriteAllText(path, store.ToString());
        }
        _game.SimulateCrash();
        _game.Start();
    }
}
