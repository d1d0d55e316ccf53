/*
 * Checks the cache on disk: archives that hold many named entries, single cache files, the
 * clearing of the cache on a full disk or after long disuse, and the reuse of sounds and figure
 * snapshots. Tests replace the static delegate CacheFiles.GetFreeDiskBytes to simulate a full
 * disk, and Dispose puts the saved one back because later tests share it. Files get random names
 * or temporary folders, so that runs do not meet each other's data.
 */
namespace Tests.EngineTests;

public sealed class CacheFileTests : IDisposable
{
    /// <summary>
    /// 50 &lt;&lt; 20 is 52,428,800 bytes, or 50 MiB. Exactly this much free space already counts
    /// as almost full, and one byte more counts as enough, so the tests use both values.
    /// </summary>
    private const long BytesReservedForSaveFile = 50 << 20;

    /// <summary>
    /// GetTempFileName also creates the file, so the archive tests write over an existing empty
    /// file.
    /// </summary>
    private readonly string _cacheArchivePath = Path.GetTempFileName(),
        _cacheFileName = $"tests/{Guid.NewGuid():N}";

    /// <summary>
    /// Field initializers run before a test can replace the delegate, so this holds the real one.
    /// </summary>
    private readonly Func<string, long> _getFreeDiskBytes = CacheFiles.GetFreeDiskBytes;

    public void Dispose()
    {
        CacheFiles.GetFreeDiskBytes = _getFreeDiskBytes;
        File.Delete(_cacheArchivePath);
        var cacheFile = Path.Combine(UserFolders.CacheFolder, _cacheFileName);
        // Some tests write no cache file, and then its folder may be missing too. File.Delete
        // would throw for a missing folder, while File.Exists just returns false.
        if (File.Exists(cacheFile))
            File.Delete(cacheFile);
    }

    [Fact]
    public void ACacheArchiveReturnsTheFilesThatWereWrittenToIt()
    {
        CacheArchive.Write(
            _cacheArchivePath,
            new Dictionary<string, byte[]>
            {
                ["a/one"] = [1, 2, 3],
                ["b/none"] = [],
                ["b/two"] = [4],
            }
        );
        // An entry without bytes comes back as an empty array, which keeps it distinct from a
        // missing entry, for which Read returns null. The block closes the archive before Dispose
        // deletes its file.
        using (var archive = CacheArchive.TryOpen(_cacheArchivePath)!)
            Assert.Equal(
                [
                    [1, 2, 3],
                    [],
                    [4],
                ],
                new[] { "a/one", "b/none", "b/two" }.Select(archive.Read)
            );
    }

    [Fact]
    public void AFileThatIsMissingInACacheArchiveIsReadAsNull()
    {
        // The missing name sorts between the two stored names, so a search that settled for a
        // neighbouring entry would be noticed.
        CacheArchive.Write(_cacheArchivePath, new Dictionary<string, byte[]> { ["a/one"] = [1], ["c/two"] = [2] });
        using var archive = CacheArchive.TryOpen(_cacheArchivePath)!;
        Assert.Null(archive.Read("b/missing"));
    }

    [Fact]
    public void ADamagedOrMissingCacheArchiveIsNotOpened()
    {
        const int BytesLeft = 10;
        CacheArchive.Write(_cacheArchivePath, new Dictionary<string, byte[]> { ["a/one"] = [1, 2, 3] });
        // Only the first 10 bytes are kept, so the archive breaks off early. TryOpen has to answer
        // with null instead of an exception, as it does for a path without a file.
        File.WriteAllBytes(_cacheArchivePath, File.ReadAllBytes(_cacheArchivePath)[..BytesLeft]);
        Assert.Null(CacheArchive.TryOpen(_cacheArchivePath));
        Assert.Null(CacheArchive.TryOpen(_cacheArchivePath + ".missing"));
    }

    [Fact]
    public void NoCacheFilesAreWrittenToAnAlmostFullDisk()
    {
        CacheFiles.GetFreeDiskBytes = _ => BytesReservedForSaveFile;
        // Write gives up without an exception when space is short, so callers learn of it only
        // when Read returns null.
        CacheFiles.Write(_cacheFileName, [1]);
        Assert.Null(CacheFiles.Read(_cacheFileName));
    }

    [Fact]
    public void TheCacheIsClearedWhenTheDiskIsAlmostFull()
    {
        var folder = Directory.CreateTempSubdirectory("cache").FullName;
        File.WriteAllText(Path.Combine(folder, "picture"), "");
        CacheFiles.GetFreeDiskBytes = _ => BytesReservedForSaveFile + 1;
        Assert.False(CacheFiles.DeleteCacheIfDiskIsFull(folder), "There is enough space.");

        CacheFiles.GetFreeDiskBytes = _ => BytesReservedForSaveFile;
        Assert.False(CacheFiles.DeleteCacheIfDiskIsFull(folder + ".missing"), "There is no such folder.");
        // The result tells whether something was deleted, not whether the disk is full. That is
        // why the same call returns false the next time, when the folder still exists but is
        // empty.
        Assert.True(CacheFiles.DeleteCacheIfDiskIsFull(folder));
        Assert.False(CacheFiles.DeleteCacheIfDiskIsFull(folder), "The folder is already empty.");
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void ACacheFileThatIsWrittenAgainIsReplaced()
    {
        CacheFiles.GetFreeDiskBytes = _ => BytesReservedForSaveFile + 1;
        CacheFiles.Write(_cacheFileName, [1, 2]);
        CacheFiles.Write(_cacheFileName, [3]);
        Assert.Equal([3], CacheFiles.Read(_cacheFileName));
        // The filter also matches names that merely contain the cache name, so a temporary copy
        // left beside the file would make this fail.
        Assert.Single(Directory.GetFiles(Path.Combine(UserFolders.CacheFolder, "tests")), file =>
            file.Contains(Path.GetFileName(_cacheFileName))
        );
    }

    /// <summary>
    /// While tests control the game's clock, sounds are not cached, so that tests never use the results of an older build.
    /// </summary>
    [Theory]
    [InlineData(false, 2)]
    [InlineData(true, 4)]
    public void SoundsAndSnapshotsOfFiguresAreCachedUntilTheirSourceChanges(bool usesVirtualTime, int expectedSoundCount)
    {
        using var bench = new HeadlessEngine();
        App.Start(new AppStartOptions(bench.DataFolder, UsesVirtualTime: usesVirtualTime));
        var (name, figure, snapshotCount, soundCount) = ($"{Guid.NewGuid():N}", FigureData.Get("coin"), 0, 0);
        using var bitmap = new SkiaSharp.SKBitmap(20, 30);
        var snapshot = Sprite.CreateFromPng(bitmap.Encode(SkiaSharp.SKEncodedImageFormat.Png, 100).ToArray())!;
        var soundFile = Path.Combine(UserFolders.CacheFolder, "sounds", CacheFiles.ComputeHash(name));
        // The name of the snapshot file depends on the figure's content hash, and its folder on
        // the app version, so a change of either leads to another file. The sound file is named
        // after the sound alone, so a changed source has to be recognised in another way.
        var snapshotFile = Path.Combine(
            UserFolders.CacheFolder,
            $"photographs-{App.Version}",
            CacheFiles.ComputeHash($"{figure.ContentHash} {name}")
        );
        try
        {
            // Each source comes twice in a row. With the cache, a sound is made for the first
            // "bell" and the first "drum", which gives 2; without it, each of the four passes
            // makes one, which gives 4. The figure stays the same, so its snapshot is taken once
            // in both cases.
            foreach (var source in new[] { "bell", "bell", "drum", "drum" })
            {
                var clip = AudioClip.GetOrCreate(name, source, () =>
                {
                    soundCount++;
                    // The sign of the first sample shows which source a clip was made from: 0.5
                    // for "bell" and -0.5 for "drum". An outdated clip would fail the check below.
                    return [source == "bell" ? 0.5f : -0.5f, 0];
                });
                Assert.Equal(source == "bell", clip.Samples[0] > 0);
                Assert.Equal(2, clip.Samples.Length);
                var picture = FigureSnapshots.GetOrTake(figure, name, () =>
                {
                    snapshotCount++;
                    return snapshot;
                });
                Assert.Equal(new Vector2(20, 30), picture.Size);
            }
            Assert.Equal(expectedSoundCount, soundCount);
            Assert.Equal(1, snapshotCount);
            Assert.Equal(!usesVirtualTime, File.Exists(soundFile));
            // With virtual time no snapshot file exists, although the picture was taken only once,
            // so the later passes got it without a file.
            Assert.Equal(!usesVirtualTime, File.Exists(snapshotFile));
        }
        finally
        {
            File.Delete(soundFile);
            File.Delete(snapshotFile);
        }
    }

    [Fact]
    public void CacheFilesThatWereNotReadForAMonthAreDeleted()
    {
        var folder = Directory.CreateTempSubdirectory("cache");
        var forgottenFile = CreateFile("forgotten", daysSinceLastRead: 31);
        var oldFileReadAgain = CreateFile("old", daysSinceLastRead: 31);
        var newerFileReadAgain = CreateFile("newer", daysSinceLastRead: 29);
        // Reading sets the write time to now. This saves the file of 31 days, which would
        // otherwise be deleted like the forgotten one, and the file of 29 days must be renewed as
        // well.
        CacheFiles.ReadAndUpdateLastReadTime(oldFileReadAgain);
        CacheFiles.ReadAndUpdateLastReadTime(newerFileReadAgain);
        CacheFiles.DeleteOldFiles(folder.FullName);
        Assert.False(File.Exists(forgottenFile));
        Assert.All([oldFileReadAgain, newerFileReadAgain], file =>
        {
            Assert.True(File.Exists(file));
            Assert.True(File.GetLastWriteTimeUtc(file) > DateTime.UtcNow.AddDays(-1));
        });
        folder.Delete(recursive: true);

        // The write time of a cache file is the time at which it was last read.
        string CreateFile(string name, int daysSinceLastRead)
        {
            var file = Path.Combine(folder.CreateSubdirectory("drawings").FullName, name);
            File.WriteAllText(file, "picture");
            // The time is set after the text is written, because writing would set it to now
            // again.
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddDays(-daysSinceLastRead));
            return file;
        }
    }
}
