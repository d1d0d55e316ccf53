/*
 * Checks that files which are locked or damaged for a while cost the player no progress when the
 * game starts, runs or closes. Most tests first let CreateSaveAndGetDeviceId write a save to a
 * temporary folder and then open a second game on that folder. Locks are simulated by
 * PlayerDataFiles.IsFileLockSimulated, a static function that is asked about a file name. They end
 * by the time of Device.UtcNow, so a test must let that time pass by running the game or by trying
 * to start it again.
 */
using Tests.ShopTests;

namespace Tests.StartupTests;

/// <summary>Another program, such as a virus scanner, locks the player's files for a while.</summary>
public sealed class LockedFileTests : IDisposable
{
    private const int SavedCoins = 222,
        AddedCoins = 1000;

    private const string PartOfEveryFileName = "";

    private readonly string _saveFolder = Directory.CreateTempSubdirectory("ribbonroom").FullName;

    /// <param name="fileName">The name of the locked file.</param>
    [Theory]
    [InlineData("store.json", 3)]
    [InlineData("store.json", 10)]
    [InlineData("store.json", 60)]
    [InlineData("store.previous.json", 60)]
    [InlineData("device-id", 3)]
    [InlineData("device-id", 60)]
    [InlineData("account.json", 60)]
    [InlineData("all_config_data.txt", 60)]
    [InlineData(PartOfEveryFileName, 3)]
    [InlineData(PartOfEveryFileName, 60)]
    public void AStartWaitsUpToEightSecondsForLockedFiles(string fileName, int lockedSeconds)
    {
        const int LongestWaitInSeconds = 8;
        var id = CreateSaveAndGetDeviceId();
        using (var game = new HeadlessGame(_saveFolder))
        {
            LockFiles(fileName, lockedSeconds);
            var refusedStarts = 0;
            // A refused start has used up its waiting time, so repeated attempts outlast the lock.
            // With 10 seconds, the first attempt gives up after 8 and a later one succeeds; with 3
            // seconds, none is refused.
            while (!TryRestartProcess(game))
                refusedStarts++;
            Assert.Equal(lockedSeconds > LongestWaitInSeconds, refusedStarts > 0);

            game.Start();
            AssertSaveIsUnchanged(game);
            // A locked file must not be taken for a damaged one, so neither this flag nor the
            // folder for damaged files may appear.
            Assert.False(KeyValueStore.WasFileDamagedAtGameStart);
            // The second check reads what the game itself wrote after the delayed start.
            game.Restart();
            AssertSaveIsUnchanged(game);
        }
        Assert.False(Directory.Exists($"{_saveFolder}/{PlayerDataFiles.DamagedFilesFolder}"));

        void AssertSaveIsUnchanged(HeadlessGame game)
        {
            Assert.Equal(SavedCoins, game.User.Coin);
            Assert.Equal(id, Device.Id);
        }
    }

    [Theory]
    [InlineData(3)]
    [InlineData(10)]
    [InlineData(60)]
    public void ARunningGameSavesAsSoonAsItsFilesAreUnlocked(int lockedSeconds)
    {
        var deviceId = CreateSaveAndGetDeviceId();
        using var game = new HeadlessGame(_saveFolder).Start();
        LockFiles(PartOfEveryFileName, lockedSeconds);
        game.User.ChangeCoins(AddedCoins);
        game.MergeTwoItems();
        game.GameRoot.BackendAccountController.StopAskingForPlayerName();
        // The 4 extra seconds give the game time to try again after the lock has ended.
        game.RunFor(lockedSeconds + 4);
        Assert.False(KeyValueStore.HasFlushFailed);

        // A crash skips the save of a normal close, so the values must come from what was written
        // while the game ran.
        game.CrashAndRestart();
        Assert.Equal(SavedCoins + AddedCoins, game.User.Coin);
        Assert.Equal(deviceId, Device.Id);
        // The account has a file of its own.
        var isNameChosen = game.GameRoot.BackendAccountController.LeaderboardEntity.is_temp_name_setted;
        Assert.True(isNameChosen);
    }

    /// <summary>Windows cannot rename a file that another program has open.</summary>
    [Fact]
    public void AVirusScannerThatOpensEachNewFileForASecondCausesNoSaveError()
    {
        CreateSaveAndGetDeviceId();
        using var game = new HeadlessGame(_saveFolder).Start();
        LockEachNewFileForOneSecond();
        game.User.ChangeCoins(AddedCoins);
        game.MergeTwoItems();
        // The game writes to the disk at least once a minute.
        const int SecondsOfPlay = 60 + 10;
        for (var second = 0; second < SecondsOfPlay; second++)
        {
            // The flag is checked each second because a later successful save clears it, which
            // would hide a short failure.
            game.RunFor(1);
            Assert.False(KeyValueStore.HasFlushFailed);
        }
        game.CrashAndRestart();
        Assert.Equal(SavedCoins + AddedCoins, game.User.Coin);
    }

    /// <summary>
    /// Locks only files whose names end with ".new". The first question about one starts the
    /// second, later questions get the answer "locked" until it is over, and the next answer
    /// unlocks the file and resets the timer for the following file. Asked at 0, 0.5 and 1 seconds,
    /// it answers true, true and false. The files share one timer.
    /// </summary>
    private static void LockEachNewFileForOneSecond()
    {
        DateTime? unlockTime = null;
        PlayerDataFiles.IsFileLockSimulated = file =>
        {
            if (!file.EndsWith(".new"))
                return false;
            unlockTime ??= Device.UtcNow.AddSeconds(1);
            if (Device.UtcNow < unlockTime)
                return true;
            unlockTime = null;
            return false;
        };
    }

    [Fact]
    public void ClosingTheGameWaitsForALockedFileAndThenSaves()
    {
        CreateSaveAndGetDeviceId();
        using var game = new HeadlessGame(_saveFolder).Start();
        game.User.ChangeCoins(AddedCoins);
        LockFiles(KeyValueStore.FileName, 2);
        // No frame runs between the change of coins and this restart, so it is the closing game
        // that has to wait for the file and save them.
        game.Restart();
        Assert.Equal(SavedCoins + AddedCoins, game.User.Coin);
    }

    [Fact]
    public void ADamagedFileIsNotOverwrittenBeforeItIsBackedUp()
    {
        const string DamagedText = "spoilt";
        CreateSaveAndGetDeviceId();
        var (damagedFile, backupFolder) = (
            $"{_saveFolder}/{KeyValueStore.FileName}",
            $"{_saveFolder}/{PlayerDataFiles.DamagedFilesFolder}"
        );
        File.WriteAllText(damagedFile, DamagedText);
        PreventBackups();
        using var game = new HeadlessGame(_saveFolder).Start();
        game.RunFor(5);
        // As long as the damaged file cannot be backed up, the save has to fail; a successful one
        // would replace the only copy of the damaged text.
        Assert.True(KeyValueStore.HasFlushFailed);
        Assert.Equal(DamagedText, File.ReadAllText(damagedFile));

        AllowBackups();
        // The game tries again by itself: once the name is free, it makes the backup and then
        // saves.
        game.RunFor(5);
        Assert.False(KeyValueStore.HasFlushFailed);
        Assert.Contains(Directory.GetFiles(backupFolder), file => File.ReadAllText(file) == DamagedText);

        // The game cannot create the folder while a file has its name.
        void PreventBackups() => File.WriteAllText(backupFolder, "in the way");

        void AllowBackups() => File.Delete(backupFolder);
    }

    [Fact]
    public void ALockedSupportFileDoesNotPreventAStart()
    {
        using var game = new HeadlessGame(_saveFolder).Start();
        CreateSupportFile();
        // The support file must exist and the game must be closed before the lock begins, so that
        // the next start meets a locked file.
        game.Close();
        LockFiles("support-save", lockedSeconds: 60);
        // One attempt must succeed, although the lock lasts far longer than a start waits for the
        // player's files.
        Assert.True(TryRestartProcess(game));

        static void CreateSupportFile() => SupportMail.OpenMailProgram();
    }

    /// <summary>
    /// Runs after the test method has disposed its games, so none of them still uses the folder.
    /// </summary>
    public void Dispose() => Directory.Delete(_saveFolder, recursive: true);

    /// <summary>
    /// Locks each file whose name contains the given part until a time fixed by this call.
    /// "store.json" does not match "store.previous.json". A further call replaces the earlier lock.
    /// </summary>
    private static void LockFiles(string fileNamePart, double lockedSeconds)
    {
        var end = Device.UtcNow.AddSeconds(lockedSeconds);
        PlayerDataFiles.IsFileLockSimulated = file => file.Contains(fileNamePart) && Device.UtcNow < end;
    }

    /// <summary>
    /// Returns false only if the start was refused because of an unreadable file. Any other
    /// exception fails the test.
    /// </summary>
    private static bool TryRestartProcess(HeadlessGame game)
    {
        try
        {
            game.SimulateProcessRestart();
            return true;
        }
        catch (UnreadableFileException)
        {
            return false;
        }
    }

    /// <summary>
    /// Leaves a closed game's save with 222 coins in the folder. The game must be closed before
    /// another one opens the same files.
    /// </summary>
    private string CreateSaveAndGetDeviceId()
    {
        using var game = new HeadlessGame(_saveFolder).Start();
        game.User.Coin = SavedCoins;
        game.GameRoot.BackendAccountController.StopAskingForPlayerName();
        game.Close();
        return Device.Id;
    }
}
