namespace Tests.EngineTests;

/// <summary>The store contains saved values by key. A flush writes it to the disk.</summary>
public sealed class StoreTests : EngineTestBase
{
    [Fact]
    public void AFlushAndClosingTheGameWriteTheStoreToTheDisk()
    {
        Store.SetInt("flushed", 1);
        Store.Flush();
        Store.SetInt("not flushed", 1);
        Engine.RestartProcess();
        Assert.Equal(1, Store.GetInt("flushed"));
        Assert.False(Store.HasKey("not flushed"));

        Store.SetFloat("closed", 0.1f);
        App.Close();
        Engine.RestartProcess();
        Assert.Equal(0.1f, Store.GetFloat("closed"));
    }

    /// <summary>A lazy text is created when the store is written.</summary>
    [Fact]
    public void AKeyKeepsItsLastTextIfItsNewLazyTextIsNull()
    {
        var none = new Lazy<string?>(() => null);
        Store.SetString("key", "first");
        Store.SetString(
            "key",
            new Lazy<string?>(() =>
            {
                // The key is set again while the store is written.
                Store.SetString("key", none);
                return "second";
            })
        );
        Store.SetString("new", none);
        Store.Flush();
        Store.SetInt("other", 1);
        Store.Flush();
        Engine.RestartProcess();
        Assert.Equal("second", Store.GetString("key"));
        Assert.False(Store.HasKey("new"));
    }

    [Fact]
    public void StoredValuesAreReadUnchangedBeforeAndAfterARestart()
    {
        Store.SetInt("zero", 0);
        Store.SetInt("negative", -5);
        Store.SetFloat("zero float", 0);
        Store.SetString("empty", "");
        Store.SetString("name", "Zoë \"Zo\"\n日本");
        Store.SetString("lazy", new Lazy<string?>(() => "text"));
        foreach (var _ in new[] { "before", "after" })
        {
            Assert.Equal(0, Store.GetInt("zero", defaultValue: 7));
            Assert.Equal(-5, Store.GetInt("negative", defaultValue: 7));
            Assert.Equal(0, Store.GetFloat("zero float", defaultValue: 7));
            Assert.Equal("", Store.GetString("empty", "default"));
            Assert.True(Store.HasKey("empty"));
            Assert.Equal("Zoë \"Zo\"\n日本", Store.GetString("name", "default"));
            Assert.Equal("text", Store.GetString("lazy", "default"));
            Store.Flush();
            Engine.RestartProcess();
        }
    }

    [Fact]
    public void ADeletedKeyHasTheDefaultValue()
    {
        Store.SetInt("deleted", 1);
        Store.Delete("deleted");
        foreach (var _ in new[] { "before", "after" })
        {
            Assert.False(Store.HasKey("deleted"));
            Assert.Equal(7, Store.GetInt("deleted", 7));
            Assert.Equal(7, Store.GetFloat("deleted", 7));
            Assert.Equal("default", Store.GetString("deleted", "default"));
            Store.Flush();
            Engine.RestartProcess();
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
        Engine.RestartProcess();
        Assert.False(Store.HasKey("name"));
    }

    [Fact]
    public void ADamagedStoreIsReplacedByItsBackupAndKeptForTheSupport()
    {
        const string DamagedText = "{ \"level\": \"cut sho";
        AssertBackupReplacesStoreAfter(() => DataFiles.WriteText(Store.FileName, DamagedText));
        Assert.Contains(DamagedText, ReadDamagedFiles());
    }

    [Fact]
    public void AnEmptyStoreIsReplacedByItsBackupAndNotKept()
    {
        AssertBackupReplacesStoreAfter(() => DataFiles.WriteText(Store.FileName, ""));
        Assert.DoesNotContain("", ReadDamagedFiles());
    }

    [Fact]
    public void AMissingStoreIsReplacedByItsBackup() => AssertBackupReplacesStoreAfter(() => DataFiles.Delete(Store.FileName));

    private void AssertBackupReplacesStoreAfter(Action damageStore)
    {
        SaveLevel(1);
        // This write makes the store with level 1 the backup.
        SaveLevel(2);
        // The same backup must also help a second time.
        foreach (var laterLevel in (int[])[3, 4])
        {
            damageStore();
            Engine.RestartProcess();
            Assert.Equal(1, Store.GetInt("level"));
            SaveLevel(laterLevel);
            Assert.Equal("1", Store.GetOlderValues("level").First());
        }

        static void SaveLevel(int level)
        {
            Store.SetInt("level", level);
            Store.Flush();
        }
    }

    private static IEnumerable<string?> ReadDamagedFiles() =>
        DataFiles.ListFileNames(DataFiles.DamagedFilesFolder).Select(name => DataFiles.ReadText($"{DataFiles.DamagedFilesFolder}/{name}"));

    [Fact]
    public void TheStoreIsNotOverwrittenBeforeItWasBackedUp()
    {
        Store.SetInt("level", 1);
        Store.Flush();
        DataFiles.IsLockedByOtherProgram = name => name.StartsWith(DataFiles.DamagedFilesFolder, StringComparison.Ordinal);
        Store.BackUpFiles();
        Store.SetInt("level", 2);
        Assert.Throws<IOException>(Store.Flush);
        Assert.True(Store.HasFlushFailed);
        Assert.Empty(DataFiles.ListFileNames(DataFiles.DamagedFilesFolder));
        DataFiles.IsLockedByOtherProgram = null;
        Store.Flush();
        Assert.False(Store.HasFlushFailed);
        Assert.Contains(
            "\"1\"",
            DataFiles.ReadText($"{DataFiles.DamagedFilesFolder}/{DataFiles.ListFileNames(DataFiles.DamagedFilesFolder).First()}")
        );
    }

    /// <summary>The player is warned of a failed flush. On a slow disk, a successful one can take many frames.</summary>
    [Fact]
    public void AFlushThatIsInProgressDoesNotCountAsFailed()
    {
        var hasFailedDuringFlush = new List<bool>();
        DataFiles.IsLockedByOtherProgram = _ =>
        {
            hasFailedDuringFlush.Add(Store.HasFlushFailed);
            return false;
        };
        Store.SetInt("level", 1);
        Store.Flush();
        Assert.Equal([false], hasFailedDuringFlush.Distinct());
    }
}
