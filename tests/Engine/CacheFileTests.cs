/*
 * Checks the archive that packs many entries into one file, the loose cache files with their
 * limits on disk space and age, and the caching of sounds and figure snapshots. The archive tests
 * use a temporary file that Dispose deletes. The others make their own folders or random names,
 * and those that write into the user's cache folder clean up in a finally block, so a failed
 * assertion leaves nothing behind there.
 */
namespace Tests.EngineTests;

public sealed class CacheFileTests : IDisposable
{
    /// <summary>
    /// GetTempFileName creates an empty file, so Write has to replace one that exists. The test
    /// runner makes a new instance for each test, which gives each its own file.
    /// </summary>
    private readonly string _file = Path.GetTempFileName();

    public void Dispose() => File.Delete(_file);

    [Fact]
    public void AnArchiveReturnsTheFilesThatWereWritten()
    {
        // An empty entry must stay distinct from an absent one: "b/none" is read as an empty array
        // and "b/three" as null.
        CacheArchive.Write(
            _file,
            new Dictionary<string, byte[]>
            {
                ["a/one"] = [1, 2, 3],
                ["b/none"] = [],
                ["b/two"] = [4],
            }
        );
        // The archive is closed at the end of this statement, before Dispose deletes its file.
        using (var archive = CacheArchive.TryOpen(_file)!)
            Assert.Equal(
                [
                    [1, 2, 3],
                    [],
                    [4],
                    null,
                ],
                new[] { "a/one", "b/none", "b/two", "b/three" }.Select(archive.Read)
            );
    }

    [Fact]
    public void ADamagedOrMissingArchiveIsNotOpened()
    {
        CacheArchive.Write(_file, new Dictionary<string, byte[]> { ["a/one"] = [1, 2, 3] });
        // Only the first ten bytes are kept, so the archive breaks off early; TryOpen has to
        // answer null instead of throwing.
        File.WriteAllBytes(_file, File.ReadAllBytes(_file)[..10]);
        Assert.Null(CacheArchive.TryOpen(_file));
        Assert.Null(CacheArchive.TryOpen(_file + ".missing"));
    }

    /// <summary>The last 50 MB of the disk are left for the save file.</summary>
    [Fact]
    public void OnAnAlmostFullDiskCacheFilesAreDeletedAndNotWritten()
    {
        const long MinFreeBytes = 50 << 20;
        // GetFreeBytes is static and shared with other tests, so it is kept here and put back in
        // the finally block.
        var getFreeBytes = CacheFiles.GetFreeBytes;
        var folder = Directory.CreateTempSubdirectory("cache").FullName;
        var name = $"tests/{Guid.NewGuid():N}";
        try
        {
            // Exactly 52,428,800 free bytes still count as full: the write is dropped without an
            // exception and the read gives null.
            CacheFiles.GetFreeBytes = _ => MinFreeBytes;
            CacheFiles.Write(name, [1]);
            Assert.Null(CacheFiles.Read(name));
            File.WriteAllText(Path.Combine(folder, "picture"), "");
            // The result tells whether anything was deleted, so a second call on the emptied
            // folder returns false although the disk is still full.
            Assert.True(CacheFiles.ClearIfDiskIsFull(folder));
            Assert.False(CacheFiles.ClearIfDiskIsFull(folder), "The folder is already empty.");

            // One byte above the limit is enough: the folder keeps its picture and writing works
            // again.
            CacheFiles.GetFreeBytes = _ => MinFreeBytes + 1;
            File.WriteAllText(Path.Combine(folder, "picture"), "");
            Assert.False(CacheFiles.ClearIfDiskIsFull(folder));
            Assert.False(CacheFiles.ClearIfDiskIsFull(folder + ".missing"));
            CacheFiles.Write(name, [1, 2]);
            // The shorter second write must replace the first completely, leaving [3] and not [3,
            // 2].
            CacheFiles.Write(name, [3]);
            Assert.Equal([3], CacheFiles.Read(name));
            // Cutting off the six characters of "tests/" leaves the random part of the name. A
            // single match shows that the two writes left no extra file beside the cached one.
            Assert.Single(Directory.GetFiles(Path.Combine(UserFolders.Cache, "tests")), file => file.Contains(name[6..]));
        }
        finally
        {
            CacheFiles.GetFreeBytes = getFreeBytes;
            Directory.Delete(folder, recursive: true);
            File.Delete(Path.Combine(UserFolders.Cache, name));
        }
    }

    /// <summary>With simulated time nothing is cached on the disk, so that tests always see the results of the current build.</summary>
    [Theory]
    [InlineData(false, 2)]
    [InlineData(true, 4)]
    public void SoundsAndSnapshotsOfFiguresAreCachedUntilTheirSourceChanges(bool usesVirtualTime, int expectedSoundCount)
    {
        using var bench = new HeadlessEngine();
        App.Start(new AppOptions(bench.DataFolder, UsesVirtualTime: usesVirtualTime));
        // The random name keeps entries of earlier runs from being found.
        var (name, figure, snapshotCount, soundCount) = ($"{Guid.NewGuid():N}", FigureData.Get("coin"), 0, 0);
        using var bitmap = new SkiaSharp.SKBitmap(20, 30);
        var snapshot = Sprite.CreateFromPng(bitmap.Encode(SkiaSharp.SKEncodedImageFormat.Png, 100).ToArray())!;
        // The path of the sound depends on its name alone, so a changed source has to be noticed
        // in another way. The path of the snapshot also contains the version and the figure's
        // fingerprint.
        var soundFile = Path.Combine(UserFolders.Cache, "sounds", CacheFiles.GetHashedName(name));
        var snapshotFile = Path.Combine(
            UserFolders.Cache,
            $"photographs-{App.Version}",
            CacheFiles.GetHashedName($"{figure.Fingerprint} {name}")
        );
        try
        {
            // With real time the first bell and the first drum are made and their repeats are
            // reused, which gives 2 sounds. With virtual time all four passes make one, which
            // gives 4.
            foreach (var source in new[] { "bell", "bell", "drum", "drum" })
            {
                var clip = AudioClip.GetOrCreate(name, source, () =>
                {
                    soundCount++;
                    return [source == "bell" ? 0.5f : -0.5f, 0];
                });
                // The sign of the first sample shows which source the clip came from, so a stale
                // bell returned for "drum" would fail here.
                Assert.Equal(source == "bell", clip.Samples[0] > 0);
                Assert.Equal(2, clip.Samples.Length);
                var picture = Sprite.GetFigureSnapshot(figure, name, () =>
                {
                    snapshotCount++;
                    return snapshot;
                });
                Assert.Equal(new Vector2(20, 30), picture.Size);
            }
            Assert.Equal(expectedSoundCount, soundCount);
            // Figure and name stay the same in all four passes, so one snapshot serves them in
            // both modes, even when no file is written.
            Assert.Equal(1, snapshotCount);
            Assert.Equal(!usesVirtualTime, File.Exists(soundFile));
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
        var forgottenFile = CreateFile("forgotten", ageInDays: 31);
        var oldFile = CreateFile("old", ageInDays: 31);
        var newerFile = CreateFile("newer", ageInDays: 29);
        // Reading renews the time of the last write, by which age is judged. The file of 31 days
        // therefore survives, while the equally old one that nobody read is deleted.
        CacheFiles.ReadAndUpdateTimestamp(oldFile);
        CacheFiles.ReadAndUpdateTimestamp(newerFile);
        CacheFiles.DeleteOldFiles(folder.FullName);
        Assert.False(File.Exists(forgottenFile));
        Assert.All([oldFile, newerFile], file =>
        {
            Assert.True(File.Exists(file));
            Assert.True(File.GetLastWriteTimeUtc(file) > DateTime.UtcNow.AddDays(-1));
        });
        folder.Delete(recursive: true);

        string CreateFile(string name, int ageInDays)
        {
            // The files lie one folder down, so the cleanup has to look into subfolders.
            // CreateSubdirectory returns the folder if it already exists.
            var file = Path.Combine(folder.CreateSubdirectory("drawings").FullName, name);
            File.WriteAllText(file, "picture");
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddDays(-ageInDays));
            return file;
        }
    }
}
