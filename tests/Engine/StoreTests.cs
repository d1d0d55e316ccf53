namespace Tests.EngineTests;

/// <summary>The store contains saved values by key. A flush writes it to the disk.</summary>
public sealed class StoreTests : EngineTestBase
{
    [Fact]
    public void OnlyValuesThatWereSetBeforeAFlushSurviveACrash()
    {
        Store.SetInt("set before", 1);
        Store.Flush();
        Store.SetInt("set after", 1);
        Engine.SimulateProcessRestart();
        Assert.Equal(1, Store.GetInt("set before"));
        Assert.False(Store.HasKey("set after"));
    }

    [Fact]
    public void ClosingTheGameWritesTheStoreToTheDisk()
    {
        Store.SetFloat("key", 0.1f);
        App.Close();
        Engine.SimulateProcessRestart();
        Assert.Equal(0.1f, Store.GetFloat("key"));
    }

    /// <summary>A lazy text is created only when the store is written.</summary>
    [Fact]
    public void AKeyWhoseLazyTextIsNullIsNotStored()
    {
        Store.SetString("key", new Lazy<string?>(() => null));
        Store.Flush();
        Engine.SimulateProcessRestart();
        Assert.False(Store.HasKey("key"));
    }

    /// <summary>The key also keeps its last text if that text was still being created when the new lazy text was set.</summary>
    [Fact]
    public void AKeyKeepsItsLastTextIfItsNewLazyTextIsNull()
    {
        Store.SetString("key", "first");
        var secondText = new Lazy<string?>(() =>
        {
            // The key gets its next text during the flush.
            Store.SetString("key", new Lazy<string?>(() => null));
            return "second";
        });
        Store.SetString("key", secondText);
        Store.Flush();
        // The other change ensures that this flush writes the file.
        Store.SetInt("other", 1);
        Store.Flush();
        Engine.SimulateProcessRestart();
        Assert.Equal("second", Store.GetString("key"));
    }

    [Fact]
    public void StoredValuesAreReadUnchangedBeforeAndAfterARestart()
    {
        const string UnusualText = "Zoë \"Zo\"\n日本";
        Store.SetInt("zero", 0);
        Store.SetInt("negative", -5);
        Store.SetFloat("zero float", 0);
        Store.SetString("empty", "");
        Store.SetString("name", UnusualText);
        Store.SetString("lazy", new Lazy<string?>(() => "text"));
        AssertValuesAreUnchanged();
        Store.Flush();
        Engine.SimulateProcessRestart();
        AssertValuesAreUnchanged();

        static void AssertValuesAreUnchanged()
        {
            Assert.Equal(0, Store.GetInt("zero", defaultValue: 7));
            Assert.Equal(-5, Store.GetInt("negative", defaultValue: 7));
            Assert.Equal(0, Store.GetFloat("zero float", defaultValue: 7));
            Assert.Equal("", Store.GetString("empty", "default"));
            Assert.True(Store.HasKey("empty"));
            Assert.Equal(UnusualText, Store.GetString("name", "default"));
            Assert.Equal("text", Store.GetString("lazy", "default"));
        }
    }

    [Fact]
    public void ADeletedKeyHasTheDefaultValueBeforeAndAfterARestart()
    {
        Store.SetInt("deleted", 1);
        Store.Delete("deleted");
        AssertKeyHasDefaultValue();
        Store.Flush();
        Engine.SimulateProcessRestart();
        AssertKeyHasDefaultValue();

        static void AssertKeyHasDefaultValue()
        {
            Assert.False(Store.HasKey("deleted"));
            Assert.Equal(7, Store.GetInt("deleted", defaultValue: 7));
            Assert.Equal(7, Store.GetFloat("deleted", defaultValue: 7));
            Assert.Equal("default", Store.GetString("deleted", "default"));
        }
    }

    [Fact]
    public void DeletingAllValuesAlsoDeletesThemFromTheDisk()
    {
        Store.SetString("name", "Zoë");
        Store.Flush();
        Store.DeleteAll();
        Assert.False(Store.HasKey("name"));
        Store.Flush();
        Engine.SimulateProcessRestart();
        Assert.False(Store.HasKey("name"));
    }

    [Fact]
    public void ADamagedStoreIsReplacedByItsBackupAndKeptForTheSupportTeam()
    {
        const string DamagedText = "{ \"level\": \"cut sho";
        AssertBackupReplacesDamagedStore(() => PlayerDataFiles.WriteText(Store.FileName, DamagedText));
        Assert.Contains(DamagedText, ReadTextsOfKeptFiles());
    }

    [Fact]
    public void AnEmptyStoreIsReplacedByItsBackupAndNotKept()
    {
        const string EmptyText = "";
        AssertBackupReplacesDamagedStore(() => PlayerDataFiles.WriteText(Store.FileName, EmptyText));
        Assert.DoesNotContain(EmptyText, ReadTextsOfKeptFiles());
    }

    [Fact]
    public void AMissingStoreIsReplacedByItsBackup() => AssertBackupReplacesDamagedStore(() => PlayerDataFiles.Delete(Store.FileName));

    private void AssertBackupReplacesDamagedStore(Action damageStore)
    {
        SaveLevel(1);
        // The second write keeps the previous file as the backup.
        SaveLevel(2);
        // The backup must also help when the store is damaged a second time.
        foreach (var laterLevel in (int[])[3, 4])
        {
            damageStore();
            Engine.SimulateProcessRestart();
            Assert.Equal(1, Store.GetInt("level"));
            SaveLevel(laterLevel);
            Assert.Equal("1", Store.GetOlderValuesFromFiles("level").First());
        }

        static void SaveLevel(int level)
        {
            Store.SetInt("level", level);
            Store.Flush();
        }
    }

    private static IEnumerable<string?> ReadTextsOfKeptFiles() =>
        PlayerDataFiles
            .ListFileNames(PlayerDataFiles.DamagedFilesFolder)
            .Select(name => PlayerDataFiles.ReadText($"{PlayerDataFiles.DamagedFilesFolder}/{name}"));

    /// <summary>A flush would overwrite the values that the backup must contain.</summary>
    [Fact]
    public void AfterAFailedBackupFlushesFailUntilTheBackupCanBeWritten()
    {
        const string BackupFolder = PlayerDataFiles.DamagedFilesFolder;
        Store.SetInt("level", 1);
        Store.Flush();
        PlayerDataFiles.IsFileLockSimulated = name => name.StartsWith(BackupFolder, StringComparison.Ordinal);
        Store.BackUpFiles();
        Store.SetInt("level", 2);
        Assert.Throws<IOException>(Store.Flush);
        Assert.True(Store.HasFlushFailed);
        Assert.Empty(PlayerDataFiles.ListFileNames(BackupFolder));

        // This flush first writes the backup, which contains the old level.
        PlayerDataFiles.IsFileLockSimulated = null;
        Store.Flush();
        Assert.False(Store.HasFlushFailed);
        var backup = PlayerDataFiles.ListFileNames(BackupFolder).First();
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
            hasFailedDuringFlush.Add(Store.HasFlushFailed);
            return false;
        };
        Store.SetInt("level", 1);
        Store.Flush();
        Assert.Equal([false], hasFailedDuringFlush.Distinct());
    }
}
