/*
 * Checks which values survive a simulated restart of the process and how the store recovers when
 * its file is damaged, empty, missing or locked. The tests change values through the static
 * KeyValueStore, usually flush them, and then call Engine.SimulateProcessRestart, after which
 * reads have to be answered from the files. Faults are produced through PlayerDataFiles, by
 * overwriting or deleting the store file or by simulating a lock. Several tests use the same keys,
 * such as "key" and "level", so a test depends on starting with an empty store.
 */
namespace Tests.EngineTests;

/// <summary>The store contains saved values by key. A flush writes it to the disk.</summary>
public sealed class KeyValueStoreTests : EngineTestBase
{
    [Fact]
    public void OnlyValuesThatWereSetBeforeAFlushSurviveACrash()
    {
        KeyValueStore.SetInt("set before", 1);
        KeyValueStore.Flush();
        // No flush follows this change, so it exists only in memory and the restart must lose it.
        KeyValueStore.SetInt("set after", 1);
        Engine.SimulateProcessRestart();
        Assert.Equal(1, KeyValueStore.GetInt("set before"));
        Assert.False(KeyValueStore.HasKey("set after"));
    }

    [Fact]
    public void ClosingTheGameWritesTheStoreToTheDisk()
    {
        KeyValueStore.SetFloat("key", 0.1f);
        // The test calls no flush itself, so closing the game is the only step that can have
        // written the value.
        App.Close();
        Engine.SimulateProcessRestart();
        Assert.Equal(0.1f, KeyValueStore.GetFloat("key"));
    }

    /// <summary>A lazy value is created only when the store is written.</summary>
    [Fact]
    public void AKeyWhoseLazyValueIsNullIsNotStored()
    {
        // The null appears only when the flush runs the delegate, so the key cannot be turned down
        // when it is set. The flush has to leave it out.
        KeyValueStore.SetString("key", new Lazy<string?>(() => null));
        KeyValueStore.Flush();
        Engine.SimulateProcessRestart();
        Assert.False(KeyValueStore.HasKey("key"));
    }

    /// <summary>The key also keeps its last value if that value was still being created when the new lazy value was set.</summary>
    [Fact]
    public void AKeyKeepsItsLastValueIfItsNewLazyValueIsNull()
    {
        KeyValueStore.SetString("key", "first");
        // While the first flush creates this value, the delegate already replaces it with a lazy
        // null. "second" is therefore no longer the current value of the key when it is returned,
        // but the store still has to remember it as the last real one.
        var secondValue = new Lazy<string?>(() =>
        {
            // The key gets its next value during the flush.
            KeyValueStore.SetString("key", new Lazy<string?>(() => null));
            return "second";
        });
        KeyValueStore.SetString("key", secondValue);
        KeyValueStore.Flush();
        // The other change ensures that this flush writes the file.
        KeyValueStore.SetInt("other", 1);
        // This flush creates the lazy null that was set during the first flush. The key must then
        // fall back to "second", neither to "first" nor to having no value.
        KeyValueStore.Flush();
        Engine.SimulateProcessRestart();
        Assert.Equal("second", KeyValueStore.GetString("key"));
    }

    [Fact]
    public void StoredValuesAreReadUnchangedBeforeAndAfterARestart()
    {
        // Quotes, a line break and letters outside ASCII would reveal a mistake in escaping or
        // encoding.
        const string UnusualText = "Zoë \"Zo\"\n日本";
        KeyValueStore.SetInt("zero", 0);
        KeyValueStore.SetInt("negative", -5);
        KeyValueStore.SetFloat("zero float", 0);
        KeyValueStore.SetString("empty", "");
        KeyValueStore.SetString("name", UnusualText);
        KeyValueStore.SetString("lazy", new Lazy<string?>(() => "text"));
        AssertValuesAreUnchanged();
        KeyValueStore.Flush();
        Engine.SimulateProcessRestart();
        AssertValuesAreUnchanged();

        // The defaults differ from the stored values. A lost key would return 7 or "default" and
        // could not pass for a stored 0.
        static void AssertValuesAreUnchanged()
        {
            Assert.Equal(0, KeyValueStore.GetInt("zero", defaultValue: 7));
            Assert.Equal(-5, KeyValueStore.GetInt("negative", defaultValue: 7));
            Assert.Equal(0, KeyValueStore.GetFloat("zero float", defaultValue: 7));
            Assert.Equal("", KeyValueStore.GetString("empty", "default"));
            Assert.True(KeyValueStore.HasKey("empty"));
            Assert.Equal(UnusualText, KeyValueStore.GetString("name", "default"));
            // In the first call, no flush has been requested yet, so this read has to get the text
            // from the lazy value itself.
            Assert.Equal("text", KeyValueStore.GetString("lazy", "default"));
        }
    }

    [Fact]
    public void ADeletedKeyHasTheDefaultValueBeforeAndAfterARestart()
    {
        KeyValueStore.SetInt("deleted", 1);
        KeyValueStore.Delete("deleted");
        AssertKeyHasDefaultValue();
        KeyValueStore.Flush();
        Engine.SimulateProcessRestart();
        AssertKeyHasDefaultValue();

        static void AssertKeyHasDefaultValue()
        {
            Assert.False(KeyValueStore.HasKey("deleted"));
            Assert.Equal(7, KeyValueStore.GetInt("deleted", defaultValue: 7));
            Assert.Equal(7, KeyValueStore.GetFloat("deleted", defaultValue: 7));
            Assert.Equal("default", KeyValueStore.GetString("deleted", "default"));
        }
    }

    [Fact]
    public void DeletingAllValuesAlsoDeletesThemFromTheDisk()
    {
        KeyValueStore.SetString("name", "Zoë");
        // The name must be in the file before it is deleted. Otherwise the test would pass even if
        // deleting affected only the memory.
        KeyValueStore.Flush();
        KeyValueStore.DeleteAllValues();
        Assert.False(KeyValueStore.HasKey("name"));
        KeyValueStore.Flush();
        Engine.SimulateProcessRestart();
        Assert.False(KeyValueStore.HasKey("name"));
    }

    [Fact]
    public void ADamagedStoreFileIsReplacedByItsBackupAndKeptForTheSupportTeam()
    {
        const string DamagedText = "{ \"level\": \"cut sho";
        AssertBackupReplacesDamagedStoreFile(() => PlayerDataFiles.WriteText(KeyValueStore.FileName, DamagedText));
        // Contains compares whole elements of the sequence, so one kept file must have exactly the
        // damaged text.
        Assert.Contains(DamagedText, ReadTextsOfKeptDamagedFiles());
    }

    [Fact]
    public void AnEmptyStoreFileIsReplacedByItsBackupAndNotKeptForTheSupportTeam()
    {
        const string EmptyText = "";
        AssertBackupReplacesDamagedStoreFile(() => PlayerDataFiles.WriteText(KeyValueStore.FileName, EmptyText));
        Assert.DoesNotContain(EmptyText, ReadTextsOfKeptDamagedFiles());
    }

    [Fact]
    public void AMissingStoreFileIsReplacedByItsBackup() =>
        AssertBackupReplacesDamagedStoreFile(() => PlayerDataFiles.Delete(KeyValueStore.FileName));

    /// <summary>
    /// Saves levels 1 and 2, so that the backup has level 1, and then damages the store file twice.
    /// After both restarts the level must be 1: the level 3 that is saved after the first recovery
    /// is lost with the second damage, and the backup still has its old value.
    /// </summary>
    private void AssertBackupReplacesDamagedStoreFile(Action damageStoreFile)
    {
        SaveLevel(1);
        // The second write keeps the previous file as the backup.
        SaveLevel(2);
        // The backup must also help when the store file is damaged a second time.
        foreach (var laterLevel in (int[])[3, 4])
        {
            damageStoreFile();
            Engine.SimulateProcessRestart();
            Assert.Equal(1, KeyValueStore.GetInt("level"));
            // This write follows a recovery. It must not replace the good backup with the damaged
            // file, so the first older value is still "1" afterwards.
            SaveLevel(laterLevel);
            Assert.Equal("1", KeyValueStore.GetOlderValuesFromFiles("level").First());
        }

        static void SaveLevel(int level)
        {
            KeyValueStore.SetInt("level", level);
            KeyValueStore.Flush();
        }
    }

    /// <summary>
    /// The files are read only when an assertion enumerates the result. The listed names do not
    /// include the folder, so it is put in front of them.
    /// </summary>
    private static IEnumerable<string?> ReadTextsOfKeptDamagedFiles() =>
        PlayerDataFiles
            .ListFileNames(PlayerDataFiles.DamagedFilesFolder)
            .Select(name => PlayerDataFiles.ReadText($"{PlayerDataFiles.DamagedFilesFolder}/{name}"));

    /// <summary>A flush would overwrite the values that the backup must contain.</summary>
    [Fact]
    public void EveryFlushFailsUntilAFailedBackupCanBeWritten()
    {
        const string BackupFolder = PlayerDataFiles.DamagedFilesFolder;
        KeyValueStore.SetInt("level", 1);
        KeyValueStore.Flush();
        // The lock affects only names in the backup folder. The store file could be written, so
        // the flush below fails because of the outstanding backup alone.
        PlayerDataFiles.IsFileLockSimulated = name => name.StartsWith(BackupFolder, StringComparison.Ordinal);
        // This call does not throw although the files are locked. The failure shows up at the next
        // flush.
        KeyValueStore.BackUpFiles();
        KeyValueStore.SetInt("level", 2);
        Assert.Throws<IOException>(KeyValueStore.Flush);
        Assert.True(KeyValueStore.HasFlushFailed);
        Assert.Empty(PlayerDataFiles.ListFileNames(BackupFolder));

        // This flush first writes the backup, which contains the old level.
        PlayerDataFiles.IsFileLockSimulated = null;
        KeyValueStore.Flush();
        Assert.False(KeyValueStore.HasFlushFailed);
        var backup = PlayerDataFiles.ListFileNames(BackupFolder).First();
        // The level is stored as quoted text. Searching with the quotes avoids a match with
        // another 1 in the file.
        const string OldLevel = "\"1\"";
        Assert.Contains(OldLevel, PlayerDataFiles.ReadText($"{BackupFolder}/{backup}"));
    }

    /// <summary>The player is warned of a failed flush, but not of a slow one.</summary>
    [Fact]
    public void AFlushThatIsInProgressDoesNotCountAsFailed()
    {
        var hasFailedDuringFlush = new List<bool>();
        // This is called for each file that the flush writes.
        PlayerDataFiles.IsFileLockSimulated = _ =>
        {
            hasFailedDuringFlush.Add(KeyValueStore.HasFlushFailed);
            return false;
        };
        KeyValueStore.SetInt("level", 1);
        KeyValueStore.Flush();
        // Distinct reduces equal records to one. The list would be empty if the flush had written
        // no file, so this also proves that the check above was called.
        Assert.Equal([false], hasFailedDuringFlush.Distinct());
    }
}
