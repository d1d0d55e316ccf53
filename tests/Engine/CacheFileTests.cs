namespace Tests.EngineTests;

public sealed class CacheTests : IDisposable
{
    private readonly string _file = Path.GetTempFileName();

    public void Dispose() => File.Delete(_file);

    [Fact]
    public void An_archive_gives_back_what_was_put_in_and_a_damaged_one_is_as_none()
    {
        CacheArchive.Write(
            _file,
            new Dictionary<string, byte[]>
            {
                ["a/one"] = [1, 2, 3],
                ["b/none"] = [],
                ["b/two"] = [4],
            }
        );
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

        File.WriteAllBytes(_file, File.ReadAllBytes(_file)[..10]);
        Assert.Null(CacheArchive.TryOpen(_file));
        Assert.Null(CacheArchive.TryOpen(_file + ".missing"));
    }

    /// <summary>The last room belongs to her progress.</summary>
    [Fact]
    public void OnAFullDiskNothingIsKeptAndWhatWasKeptGoes()
    {
        var disk = CacheFiles.GetFreeBytes;
        var folder = Directory.CreateTempSubdirectory("cache").FullName;
        var name = $"tests/{Guid.NewGuid():N}";
        try
        {
            CacheFiles.GetFreeBytes = _ => 50 << 20;
            CacheFiles.Write(name, [1]);
            Assert.Null(CacheFiles.Read(name));
            File.WriteAllText(Path.Combine(folder, "picture"), "");
            Assert.Equal((true, false), (CacheFiles.ClearIfDiskIsFull(folder), CacheFiles.ClearIfDiskIsFull(folder)));

            CacheFiles.GetFreeBytes = _ => (50 << 20) + 1;
            File.WriteAllText(Path.Combine(folder, "picture"), "");
            Assert.False(CacheFiles.ClearIfDiskIsFull(folder));
            Assert.False(CacheFiles.ClearIfDiskIsFull(folder + ".missing"));
            CacheFiles.Write(name, [1, 2]);
            CacheFiles.Write(name, [3]);
            Assert.Equal([3], CacheFiles.Read(name));
            Assert.Single(Directory.GetFiles(Path.Combine(UserFolders.Cache, "tests")), file => file.Contains(name[6..]));
        }
        finally
        {
            CacheFiles.GetFreeBytes = disk;
            Directory.Delete(folder, recursive: true);
            File.Delete(Path.Combine(UserFolders.Cache, name));
        }
    }

    /// <summary>In virtual time nothing is kept, for there a play shows what this very build makes.</summary>
    [Theory]
    [InlineData(false, 2)]
    [InlineData(true, 4)]
    public void WhatTakesLongToMakeIsKeptUntilItsSourceChanges(bool isVirtual, int sounds)
    {
        using var bench = new HeadlessEngine();
        App.Start(new AppOptions(bench.DataFolder, UsesVirtualTime: isVirtual));
        var (name, figure, taken, made) = ($"{Guid.NewGuid():N}", FigureData.Get("coin"), 0, 0);
        using var bitmap = new SkiaSharp.SKBitmap(20, 30);
        var shot = Sprite.CreateFromPng(bitmap.Encode(SkiaSharp.SKEncodedImageFormat.Png, 100).ToArray())!;
        var sound = Path.Combine(UserFolders.Cache, "sounds", CacheFiles.GetHashName(name));
        var photograph = Path.Combine(
            UserFolders.Cache,
            $"photographs-{App.Version}",
            CacheFiles.GetHashName($"{figure.Fingerprint} {name}")
        );
        try
        {
            foreach (var source in new[] { "bell", "bell", "drum", "drum" })
            {
                var clip = AudioClip.GetOrCreate(name, source, () =>
                {
                    made++;
                    return [source == "bell" ? 0.5f : -0.5f, 0];
                });
                Assert.Equal(source == "bell", clip.Samples[0] > 0);
                Assert.Equal(2, clip.Samples.Length);
                var picture = Sprite.GetFigureSnapshot(figure, name, () =>
                {
                    taken++;
                    return shot;
                });
                Assert.Equal(new Vector2(20, 30), picture.Size);
            }
            Assert.Equal((sounds, 1), (made, taken));
            Assert.Equal((!isVirtual, !isVirtual), (File.Exists(sound), File.Exists(photograph)));
        }
        finally
        {
            File.Delete(sound);
            File.Delete(photograph);
        }
    }

    [Fact]
    public void WhatNobodyHasReadForAMonthGoes()
    {
        var folder = Directory.CreateTempSubdirectory("cache");
        var files = new[] { "forgotten", "read", "new" }.Select(name => Path.Combine(folder.CreateSubdirectory("drawings").FullName, name));
        foreach (var (index, file) in files.Index())
        {
            File.WriteAllText(file, "picture");
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddDays(index < 2 ? -31 : -29));
        }
        CacheFiles.ReadAndUpdateTimestamp(files.ElementAt(1));
        CacheFiles.ReadAndUpdateTimestamp(files.ElementAt(2));
        CacheFiles.DeleteOldFiles(folder.FullName);
        Assert.Equal([false, true, true], files.Select(File.Exists));
        Assert.All(files.Skip(1), file => Assert.True(File.GetLastWriteTimeUtc(file) > DateTime.UtcNow.AddDays(-1)));
        folder.Delete(recursive: true);
    }
}
