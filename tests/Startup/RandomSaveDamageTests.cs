/*
 * Damages the stored save of an advanced test player and checks what the next start recovers. The
 * constructor loads that player and notes level, coins and gems; the tests then change the newest
 * file, the previous copy or both, mostly through CrashAndStartWithChangedFiles, and compare.
 * Files may be changed only while no game is running, or the game could overwrite them. The last
 * two tests leave the files alone and instead remove parts of the save in memory during the start.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

/// <summary>To damage each place alone, which takes minutes, run <c>./dev spoil</c>.</summary>
public sealed class RandomSaveDamageTests : IDisposable
{
    /// <summary>
    /// The upper limit to which a larger saved number of coins is reduced.
    /// </summary>
    private const int DamagedValueCount = 40,
        MaxCoins = 1_000_000_000;

    private readonly HeadlessGame _game = new HeadlessGame().Start();
    private readonly (int, int, int) _originalLevelAndCurrencies;

    /// <summary>
    /// Further saving is disabled because the game that is still running would otherwise write its
    /// own progress over the test player's save.
    /// </summary>
    public RandomSaveDamageTests()
    {
        StoredSaves.ReplaceSaveOnDisk(
            SaveKeys.Player,
            JsonUtils.Decompress(JsonUtils.ReadContentFileOrNull(SaveCheats.TestPlayerSavePath)!.Trim()),
            disablesFurtherSaving: true
        );
        _game.SimulateCrash();
        _game.Start();
        _game.SkipIntroductionPopups();
        _game.Restart();
        _game.Restart();
        // Read after several starts, so whatever these starts change in the loaded save is already
        // part of the expected values.
        _originalLevelAndCurrencies = CurrentLevelAndCurrencies;
    }

    private (int, int, int) CurrentLevelAndCurrencies => (_game.User.Level, _game.User.Coin, _game.User.Gem);

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(1, true)]
    [InlineData(2, true)]
    [InlineData(3, false)]
    public void FortyDamagedValuesInASaveLeaveLevelCoinsAndGemsIntact(int seed, bool damagesBothCopies)
    {
        CrashAndStartWithChangedFiles(DamageFortyValues);
        Assert.Equal(_originalLevelAndCurrencies, CurrentLevelAndCurrencies);
        // A second start shows that the repaired state was also saved in a readable form.
        _game.Restart();
        Assert.Equal(_originalLevelAndCurrencies, CurrentLevelAndCurrencies);

        void DamageFortyValues()
        {
            // A fixed seed makes a failure repeatable.
            var random = new Random(seed);
            var changes = SaveCorrupter.GetCorruptingChanges(SaveCorrupter.ReadSaveFile(_game.DataFolder), random).ToArray();
            // Shuffling and taking the first 40 damages 40 different entries of the list, spread
            // over the save. The slice throws if there are fewer.
            random.Shuffle(changes);
            SaveCorrupter.ApplyChanges(_game.DataFolder, changes[..DamagedValueCount], damagesBothCopies);
        }
    }

    private void CrashAndStartWithChangedFiles(Action changeFiles)
    {
        // Ends the game before its files change, so it cannot save over them.
        _game.SimulateCrash();
        changeFiles();
        // Only a new process reads the changed files.
        _game.SimulateCrash();
        _game.Start();
    }

    /// <summary>The wrong character is always behind level, coins and gems, so the game can still read them.</summary>
    /// <param name="wrongCharacter">The character that replaces another one in each of the two files.</param>
    /// <param name="isPlayersDataInNewestFileIntact">True if the newest file is damaged outside of the player's data.</param>
    [Theory]
    [InlineData('!', false)]
    [InlineData('A', false)]
    [InlineData('"', false)]
    [InlineData('\n', false)]
    [InlineData('"', true)]
    public void OneWrongCharacterInEachFileLeavesLevelCoinsAndGemsIntact(char wrongCharacter, bool isPlayersDataInNewestFileIntact)
    {
        for (var round = 0; round < 3; round++)
        {
            // Only the newest file contains the new gems.
            _game.User.Coin = 1000 + round;
            // The first save holds the new coins and the old gems. The second moves it to the
            // previous file, so falling back to that file alone would lose the gems.
            _game.GameRoot.SaveStore.SaveToDiskNow();
            _game.User.Gem = 2000 + round;
            _game.GameRoot.SaveStore.SaveToDiskNow();
            var (levelCoinsAndGems, random) = (CurrentLevelAndCurrencies, new Random(round));
            CrashAndStartWithChangedFiles(() =>
            {
                // In the last case the newest file is damaged in another entry, while the player's
                // data in the previous file is damaged as before.
                ReplaceOneTextCharacter(KeyValueStore.FileName, wrongCharacter, random, isInPlayersData: !isPlayersDataInNewestFileIntact);
                ReplaceOneTextCharacter(KeyValueStore.PreviousFileName, wrongCharacter, random, isInPlayersData: true);
            });
            Assert.Equal(levelCoinsAndGems, CurrentLevelAndCurrencies);
        }
    }

    private static void ReplaceOneTextCharacter(string fileName, char wrongCharacter, Random random, bool isInPlayersData)
    {
        var path = PlayerDataFiles.GetPath(fileName);
        var text = File.ReadAllText(path);
        // The position lies 15 to 94 percent into the rest of the entry's line: with 2000
        // characters and a random 40, it is 800 behind the start. If the data stays readable
        // there, the position moves on until it does not.
        var start = text.IndexOf(isInPlayersData ? SaveCorrupter.PlayerSaveEntryName : "IapPackageController");
        // Level, coins and gems are in the first 15 percent.
        var position = start + (text.IndexOf('\n', start) - start) * random.Next(15, 95) / 100;
        // The game cannot detect a change after which the data is still readable.
        while (isInPlayersData && IsSavedEntryReadable(GetDamagedText()[start..]))
            position++;
        File.WriteAllText(path, GetDamagedText());

        // Uses the current position at each call, so the text written is the very one the loop
        // found unreadable. Its length stays the same.
        string GetDamagedText() => $"{text[..position]}{wrongCharacter}{text[(position + 1)..]}";
    }

    /// <summary>
    /// The entry begins with its name, without the opening quote. Splitting Name": "abc" at the
    /// quotes gives Name, the colon and abc, so index 2 is the value.
    /// </summary>
    private static bool IsSavedEntryReadable(string entry)
    {
        // The three exception types mean bad encoding, bad compressed data and bad JSON. Any other
        // exception is unexpected and fails the test.
        try
        {
            JToken.Parse(JsonUtils.Decompress(entry.Split('"')[2]));
            return true;
        }
        catch (Exception e) when (e is FormatException or InvalidDataException or JsonException)
        {
            return false;
        }
    }

    [Fact]
    public void ASaveOfALaterVersionKeepsAllKnownValues()
    {
        var cells = _game.ItemsOnBoardAsText;
        CrashAndStartWithChangedFiles(() =>
        {
            // Both files change, so a fallback to the previous copy cannot hide a failure.
            ChangeToLaterVersion(KeyValueStore.FileName);
            ChangeToLaterVersion(KeyValueStore.PreviousFileName);
        });
        Assert.Equal(_originalLevelAndCurrencies, CurrentLevelAndCurrencies);
        Assert.Equal(cells, _game.ItemsOnBoardAsText);

        void ChangeToLaterVersion(string file)
        {
            var store = SaveCorrupter.ReadSaveFile(_game.DataFolder, file);
            var save = store[SaveCorrupter.PlayerSaveEntryName]!;
            // The later version has added two fields, and replaced two plain values by objects.
            save["User"]!["Pets"] = new JArray("cat", new JObject { ["Name"] = "Tom" });
            // The new object stands before the real level and contains a Level of its own, so a
            // reader that takes the first match would wrongly find 3.
            save["User"]!["Level"]!.Parent!.AddBeforeSelf(new JProperty("Mood", new JObject { ["Level"] = 3 }));
            save["Settings"]!["IsGameRated"] = new JObject { ["Stars"] = 5 };
            save["Positions"]![3]!["Cell"]!["UnlockLevel"] = new JObject { ["Level"] = 1, ["After"] = new JArray(1, 2) };
            SaveCorrupter.WriteSaveFile(_game.DataFolder, file, store);
        }
    }

    [Theory]
    [InlineData("-2147483648", 0)]
    [InlineData("2147483647", MaxCoins)]
    [InlineData("{\"Amount\":5}", 0)]
    public void AnInvalidNumberOfCoinsIsCorrected(string savedCoins, int correctedCoins)
    {
        // The value is raw JSON, so it can be a number beyond the limits or even an object.
        ReplaceSavedValue("User.Coin", savedCoins);
        Assert.Equal(correctedCoins, _game.User.Coin);
    }

    /// <summary>The level follows from the XP, and the character from the completed makeover tasks.</summary>
    [Theory]
    [InlineData("User.Level")]
    // The character who gets makeovers.
    [InlineData("Meta.MetaLevel")]
    public void ADamagedLevelOrCharacterNumberIsCalculatedAgain(string path)
    {
        var (level, characterNumber) = (_game.User.Level, _game.GameRoot.PlayerSave.Meta.MetaLevel);
        // Above 1, so that a character number reset to the first one could not pass as
        // recalculated.
        Assert.True(characterNumber > 1);
        // A wrong type, a far too high number and a missing value. Each round damages the save
        // that the previous round left behind.
        foreach (var value in new[] { "\"many\"", "2000000000", "null" })
        {
            ReplaceSavedValue(path, value);
            Assert.Equal((level, characterNumber), (_game.User.Level, _game.GameRoot.PlayerSave.Meta.MetaLevel));
        }
    }

    [Fact]
    public void ThePreviousCopyIsLoadedIfTheBoardCannotBeBuilt()
    {
        // No known damage prevents a start, so the test removes parts of the save during the start.
        const int EarlierCoins = 111,
            LatestCoins = 222;
        _game.User.Coin = EarlierCoins;
        _game.GameRoot.SaveStore.SaveToDiskNow();
        _game.User.Coin = LatestCoins;
        _game.GameRoot.SaveStore.SaveToDiskNow();
        _game.SimulateCrash();
        // Starts the game without waiting for it to finish, so the test can step in between
        // loading the save and building the board.
        GameBoot.StartGame();
        _game.RunUntil(() => _game.GameRoot is { PlayerSave: not null });
        _game.GameRoot.PlayerSave.BoardTask = null!;
        _game.GameRoot.PlayerSave.Positions = null!;
        // Set before the board fails, because the start is now expected to log an exception.
        _game.ExpectedErrorText = "Exception";
        _game.RunUntil(() => _game.AcceptsInput, 60);
        Assert.NotEmpty(_game.LoggedExpectedErrors);
        // The earlier coins prove that the previous copy was loaded. The damaged file must also be
        // kept, and the player told.
        Assert.Equal(EarlierCoins, _game.User.Coin);
        Assert.NotEmpty(PlayerDataFiles.ListFileNames(PlayerDataFiles.DamagedFilesFolder));
        Assert.True(_game.ClosePopupsUntil(() => _game.PopupName == nameof(RecoveredSavePopup)));
    }

    [Fact]
    public void SupportIsOfferedAndTheSaveIsKeptIfNoCopyCanBeLoaded()
    {
        const int Coins = 222;
        _game.User.Coin = Coins;
        // Closing the game normally puts the coins on disk before the failing start.
        _game.Restart();
        _game.SimulateCrash();
        _game.ExpectedErrorText = "Exception";
        // Each copy loses its board as soon as the game has loaded it.
        _game.FrameCompleted = () =>
        {
            if (GameRoot.Instance?.PlayerSave is { } save)
                (save.BoardTask, save.Positions) = (null!, null!);
        };
        GameBoot.StartGame();
        _game.RunUntil(() => GameRoot.Instance is { SplashScreen.HelpButton.IsSupportPopupShown: true }, 60);
        _game.RunFor(5);

        // Without this, the next start would lose its board too, and the test could not show that
        // the files survived.
        _game.FrameCompleted = null;
        _game.Restart();
        Assert.Equal(Coins, _game.User.Coin);
    }

    /// <summary>
    /// The path is relative to the player's entry, such as User.Coin. Both copies change, so the
    /// game must correct the value instead of loading an intact copy.
    /// </summary>
    private void ReplaceSavedValue(string path, string value) =>
        CrashAndStartWithChangedFiles(() =>
            SaveCorrupter.ApplyChanges(
                _game.DataFolder,
                [new($"{SaveCorrupter.PlayerSaveEntryName}.{path}", value)],
                alsoChangeBackup: true
            )
        );
}
