/*
 * Spoils the stored record of a headless game and checks how much of it survives the next start.
 * Two calls of Save leave 111 coins in the previous file and 222 in the latest, so the balance
 * reveals which one was used. Rewrite ends the game, edits the packed record in one or both files
 * and starts again. AssertPlayedOn then expects the recovery popup once and a board that still
 * works. Saving on closing, moving an item into the bag and the folder lock are tested apart from
 * this.
 */
using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

/// <summary>The files are spoilt while the game is closed, as a failing disk would do it.</summary>
public sealed class DamagedSaveTests : IDisposable
{
    private const int Earlier = 111,
        Latest = 222;

    private readonly HeadlessGame _game = new HeadlessGame().Start();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("file")]
    [InlineData("text")]
    [InlineData("no player")]
    public void ASpoiltSaveCostsOneFlushAndIsKeptAside(string damage)
    {
        // The order matters: the second save moves the first one into the previous file, which is
        // the copy expected to come back.
        foreach (var coins in new[] { Earlier, Latest })
        {
            _game.User.Coin = coins;
            _game.Master.SaveToDiskNow();
        }
        var path = DataFiles.GetPath(Store.FileName);
        var store = JObject.Parse(File.ReadAllText(path));
        // The text "spoilt" did not come from Compress, whereas the packed "{}" unpacks to a
        // record without content. The "file" case gets the empty record too, but there the cut
        // below spoils the whole store.
        store["enc_BoardController"] = damage == "text" ? "spoilt" : JsonUtils.Compress("{}");
        var spoilt = damage == "file" ? store.ToString()[..200] : store.ToString();
        File.WriteAllText(path, spoilt);

        // A crash before the first save of the new run must not lose the last good copy either.
        _game.SimulateCrash();
        Store.SetString("early", "flush");
        Store.Flush();
        _game.Start();
        Assert.Equal(Earlier, _game.User.Coin);
        _game.Crash();

        Assert.Equal(Earlier, _game.User.Coin);
        // A cut file must be kept as it was. In the other cases the entry is enough, so the check
        // does not depend on how the rest of the backup is laid out.
        var evidence = damage == "file" ? spoilt : (string)store["enc_BoardController"]!;
        Assert.Contains(Directory.GetFiles(DataFiles.GetPath(DataFiles.DamagedFolder)), file => File.ReadAllText(file).Contains(evidence));
    }

    [Fact]
    public void ClosingKeepsAChangeThatAskedForNoSave()
    {
        _game.RunFor(1);
        _game.User.Coin += Latest;
        var coins = _game.User.Coin;
        _game.Restart();
        Assert.Equal(coins, _game.User.Coin);
    }

    [Fact]
    public void AnItemOnItsWayIntoTheBagIsNeverSavedTwice()
    {
        _game.RunFor(1);
        var record = _game.Master.BoardEntity;
        var place = record.Positions.First(position => position.GetActiveItem() != null);

        // From this call until Clear the item is both in the bag and on the board, so a save in
        // between would hold it twice.
        record.Inventory.AddToInventory(place.Item!);
        place.Clear();
        _game.RunFor(0.2f);

        // Reads the stored record instead of the live one, which shows that the move was saved
        // within the 0.2 seconds.
        var saved = JsonUtils.Load<BoardEntity>(MasterController.MainBoardLabel)!;
        Assert.Single(saved.Inventory.InventoryItems);
        Assert.Null(saved.Positions[record.Positions.IndexOf(place)].Item);
    }

    [Fact]
    public void OnlyOneGameAtATimeHoldsADataFolder()
    {
        using (var first = UserFolders.TryLock(DataFiles.Folder))
        {
            Assert.NotNull(first);
            Assert.Null(UserFolders.TryLock(DataFiles.Folder));
        }
        // The end of the using block has given the first lock back, so the same folder must be
        // free again.
        using var next = UserFolders.TryLock(DataFiles.Folder);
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
    public void ARecordWithoutOneOfItsPartsIsStillPlayed(string part)
    {
        Save(Latest);
        // SelectToken follows dotted paths such as "User.Boosters" from the root of the record.
        // The key stays, with null as its value.
        Rewrite(record => record.SelectToken(part)!.Replace(JValue.CreateNull()), bothCopies: true);
        AssertPlayedOn(Latest);
    }

    [Theory]
    [InlineData("Inventory")]
    [InlineData("User.Level")]
    public void AGoodOlderCopyGoesBeforeARecordWithAHole(string part)
    {
        Save(Earlier);
        Save(Latest);
        // A level of 0 counts as a hole, just like a null inventory. The older file is left whole
        // and wins, at the price of 111 coins instead of 222.
        Rewrite(record => record.SelectToken(part)!.Replace(part == "User.Level" ? 0 : JValue.CreateNull()), bothCopies: false);
        AssertPlayedOn(Earlier);
    }

    [Fact]
    public void WhatTheNewestLacksComesFromTheCopyBefore()
    {
        (_game.User.Boosters[1].BoosterCount, _game.User.RewardedAdEntity.ClipsSeen) = (5, 7);
        Save(Earlier);
        Save(Latest);
        Rewrite(
            record =>
            {
                // The two holes differ: this entry becomes null, while the next line removes a
                // value together with its key.
                record["User"]!["Boosters"]![1] = JValue.CreateNull();
                record["User"]!["RewardedAdEntity"]!.Parent!.Remove();
            },
            bothCopies: false
        );
        // One comparison covers both sources: 222 must come from the latest file, 5 and 7 from the
        // older one.
        Assert.Equal((Latest, 5, 7), (_game.User.Coin, _game.User.Boosters[1].BoosterCount, _game.User.RewardedAdEntity.ClipsSeen));
    }

    [Fact]
    public void EmptyEntriesGo()
    {
        _game.User.AddWonItem(11, 2, "");
        var won = _game.User.ActiveRewards.Count;
        Save(Latest);
        Rewrite(
            record =>
            {
                record["Positions"]![3] = JValue.CreateNull();
                record["User"]!["Boosters"]![0] = JValue.CreateNull();
                // ToList completes the walk through the tree before the first insertion, because
                // Descendants must not be enumerated while its lists change. Lists that are empty
                // or start with a plain value are left alone.
                foreach (
                    var list in record
                        .Descendants()
                        .OfType<JArray>()
                        .Where(list => list.Path is not ("Positions" or "User.Boosters"))
                        .ToList()
                )
                    if (list.Count > 0 && list[0] is JObject)
                        list.AddFirst(JValue.CreateNull());
            },
            bothCopies: true
        );
        // If the null inserted into ActiveRewards had stayed, this count would be one too high.
        Assert.Equal(won, _game.User.ActiveRewards.Count);
        // An empty entry among plain values cannot be read.
        AssertPlayedOn(Latest);
    }

    [Fact]
    public void AValueThatCannotBeReadCostsNoMoreThanItself()
    {
        _game.User.Level = 12;
        // AssertPlayedOn expects one particular popup, so no introduction may open instead.
        _game.SkipIntroductions();
        Save(Latest);
        Rewrite(
            record =>
            {
                record["User"]!["NextEnergyUpdatesAt"] = "soon";
                record["Positions"]![20]!["Item"] = "a comb";
            },
            bothCopies: true
        );
        // The level lies in the same User object as the unreadable time, so it shows that the
        // object was not dropped as a whole.
        Assert.Equal(12, _game.User.Level);
        AssertPlayedOn(Latest);
    }

    [Fact]
    public void WhatStandsWholeInTwoSpoiltFilesIsTaken()
    {
        Save(Latest);
        _game.SimulateCrash();
        // Without its opening quotation mark this one key makes the whole file invalid, although
        // the player's entry is untouched. If the key were absent, Replace would change nothing
        // and the count of two at the end would fail.
        foreach (var path in new[] { Store.FileName, Store.PreviousFileName }.Select(DataFiles.GetPath))
            File.WriteAllText(path, File.ReadAllText(path).Replace("\"service_profile\"", "xservice_profile\""));
        _game.SimulateCrash();
        _game.Start();
        AssertPlayedOn(Latest);
        // Both lie with the evidence, and nothing that was saved since.
        Assert.Equal(2, Directory.GetFiles(DataFiles.GetPath(DataFiles.DamagedFolder)).Length);
    }

    private void Save(int coins)
    {
        _game.User.Coin = coins;
        _game.Master.SaveToDiskNow();
    }

    private void AssertPlayedOn(int coins)
    {
        // The popup needs a moment of game time to open before its name can be compared.
        _game.RunFor(1);
        Assert.Equal((coins, nameof(RecoveredSavePopup)), (_game.User.Coin, _game.PopupName));
        _game.Tap("RecoveredSavePopup/GreenButton");
        _game.RunFor(1);
        _game.Merge();
        _game.Restart();
        _game.RunFor(1);
        Assert.Equal((coins, "none"), (_game.User.Coin, _game.PopupName));
    }

    /// <summary>
    /// Callers have to save first, because the game is ended here by a crash and not by a regular
    /// closing.
    /// </summary>
    private void Rewrite(Action<JObject> change, bool bothCopies)
    {
        _game.SimulateCrash();
        foreach (var name in bothCopies ? new[] { Store.FileName, Store.PreviousFileName } : [Store.FileName])
        {
            var path = DataFiles.GetPath(name);
            var store = JObject.Parse(File.ReadAllText(path));
            if (store["enc_BoardController"] is not { } packed)
                continue;
            var record = JObject.Parse(JsonUtils.Decompress((string)packed!));
            change(record);
            store["enc_BoardController"] = JsonUtils.Compress(record.ToString());
            File.WriteAllText(path, store.ToString());
        }
        // Ends the process that may still hold the old content, so that the next start reads the
        // edited files.
        _game.SimulateCrash();
        _game.Start();
    }
}
