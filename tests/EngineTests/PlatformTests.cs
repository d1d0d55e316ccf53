/*
 * Checks file, setting, device, clock, audio and image services through their static methods,
 * comparing results with the real file system, environment or mixed samples. Some tests replace
 * static delegates such as the URL opener, the wait before a lock retry or the simulated file
 * lock, so that no browser opens and no real time passes. A simulated process restart separates
 * what is only in memory from what has been saved. Tests that need a Linux device or file return
 * early on other systems and then assert nothing.
 */
namespace Tests.EngineTests;

/// <summary>Tests files, settings, the device and images.</summary>
public sealed class PlatformTests : EngineTestBase
{
    /// <summary>
    /// Each clip has 100 samples and the mix has room for 200, so index 50 lies in the middle of
    /// the sound and index 150 in the middle of the silence after it.
    /// </summary>
    private const int AudioSamplesPerSound = 100,
        IndexOfAudibleSampleInMix = AudioSamplesPerSound / 2,
        IndexOfSilentSampleInMix = AudioSamplesPerSound + AudioSamplesPerSound / 2;

    [Fact]
    public void AFileOutsideTheDataFolderCannotBeWritten() =>
        Assert.Throws<ArgumentException>(() => PlayerDataFiles.WriteText("../outside", ""));

    [Fact]
    public void ASpriteCannotBeNamedByAPathOutsideTheArtFolder()
    {
        // This proves that the image exists, so the two refusals below are caused by the form of
        // the path and not by a missing file.
        Assert.True(Sprite.Exists("ui/coin"));
        Assert.False(Sprite.Exists("../art/ui/coin"));
        Assert.False(Sprite.Exists(Path.Combine(Assets.ArtFolder, "ui/coin")));
    }

    [Fact]
    public void AUrlOfALocalFileIsNotOpened()
    {
        var opened = new List<string>();
        // The list takes the place of the real opener, so it shows which URLs get through and
        // nothing is launched.
        Device.UrlOpener = opened.Add;
        Device.OpenUrl("file:///bin/sh");
        Device.OpenUrl("mailto:help@example.com");
        Assert.Equal(["mailto:help@example.com"], opened);
    }

    [Fact]
    public void TheCommandLineOverridesTheEnvironmentWhichOverridesABuiltInSetting()
    {
        const string Name = "SupportEmail",
            Variable = "RIBBONROOM_" + Name;
        // The built-in value is read before any override exists. The next line shows that it also
        // wins over the default passed by the caller.
        var builtIn = AppSettings.Get(Name);
        Assert.Equal(builtIn, AppSettings.Get(Name, "default"));
        try
        {
            Environment.SetEnvironmentVariable(Variable, "environment");
            Assert.Equal("environment", AppSettings.Get(Name, "default"));
            // The environment variable is still set here, so the result shows which of the two
            // sources wins.
            AppSettings.SettingOverridesByName[Name] = "command line";
            Assert.Equal("command line", AppSettings.Get(Name, "default"));
        }
        finally
        {
            // Environment variables belong to the whole process. Null deletes the variable, so
            // later tests do not read it, even if an assertion fails.
            Environment.SetEnvironmentVariable(Variable, null);
        }
    }

    [Fact]
    public void AnUnknownSettingHasTheDefaultValue() => Assert.Equal("default", AppSettings.Get("NoSuchSetting", "default"));

    [Fact]
    public void AWriteThatFailsOnAFullDiskLeavesOnlyTheOldFile()
    {
        // Only Linux has a device that is always full.
        if (!OperatingSystem.IsLinux())
            return;
        // Besides providing the old content, this creates the folder "post", which the symbolic
        // link needs.
        PlayerDataFiles.WriteText("post/letter", "old");
        // The link occupies the path of the temporary file, so new content written there goes to
        // the full device and fails before it can replace the old file.
        File.CreateSymbolicLink(PlayerDataFiles.GetPath(TemporaryFilePath), "/dev/full");
        Assert.ThrowsAny<IOException>(() => PlayerDataFiles.WriteBytes("post/letter", [1, 2, 3], backupName: "post/older"));
        Assert.Equal("old", PlayerDataFiles.ReadText("post/letter"));
        Assert.False(PlayerDataFiles.Exists(TemporaryFilePath));
        Assert.False(PlayerDataFiles.Exists("post/older"));
    }

    [Fact]
    public void TemporaryFilesAreNotListed()
    {
        PlayerDataFiles.WriteText("post/letter", "old");
        // Writing past PlayerDataFiles leaves a temporary file behind, as an interrupted save
        // would.
        File.WriteAllText(PlayerDataFiles.GetPath(TemporaryFilePath), "new");
        Assert.Equal(["letter"], PlayerDataFiles.ListFileNames("post"));
    }

    /// <summary>
    /// This must match the name under which PlayerDataFiles writes new content for "post/letter".
    /// With another name, the full-disk test would no longer make the write fail.
    /// </summary>
    private const string TemporaryFilePath = "post/letter.new";

    /// <summary>
    /// The previous process may still be saving. The new one retries to lock the save folder, more often if the previous one has marked
    /// itself as closing.
    /// </summary>
    [Theory]
    [InlineData(8, false)]
    [InlineData(40, true)]
    public void ANewGameProcessWaitsUntilThePreviousOneHasReleasedTheSaveFolder(int retriesUntilRelease, bool isMarkedAsClosing)
    {
        // The original wait is kept for the finally block. The first lock plays the part of the
        // previous process.
        var (wait, previousGame) = (DataFolderLock.WaitBeforeLockRetry, DataFolderLock.TryLock(PlayerDataFiles.Folder)!);
        var retries = 0;
        try
        {
            // Counting replaces the real wait. The previous game lets go during the given retry,
            // so TryLock must retry at least 8 times normally and 40 times after the mark, or it
            // returns null. The comparison is for equality, so retries by the third attempt do not
            // dispose the lock again.
            DataFolderLock.WaitBeforeLockRetry = () =>
            {
                if (++retries == retriesUntilRelease)
                    previousGame.Dispose();
            };
            if (isMarkedAsClosing)
                DataFolderLock.MarkThisProcessAsClosing();
            using var newGame = DataFolderLock.TryLock(PlayerDataFiles.Folder);
            Assert.NotNull(newGame);
            // The new game has locked the folder now, so a third one cannot start.
            Assert.Null(DataFolderLock.TryLock(PlayerDataFiles.Folder));
            // The lock file must not prevent the engine from reading the save folder.
            Engine.SimulateProcessRestart();
        }
        finally
        {
            DataFolderLock.WaitBeforeLockRetry = wait;
        }
    }

    /// <summary>The player's account, leaderboard entry and reports depend on the device id.</summary>
    [Fact]
    public void TheDeviceIdStaysTheSameEvenIfItCannotBeSavedAtFirst()
    {
        // The file is locked before the first read of the id, so the id has to be kept in memory
        // until it can be saved.
        PlayerDataFiles.IsFileLockSimulated = name => name == "device-id";
        var id = Device.Id;
        Assert.Equal(id, Device.Id);
        PlayerDataFiles.IsFileLockSimulated = null;
        Assert.Equal(id, Device.Id);
        // The restart comes after the lock has ended, so the id must have outlived the failed
        // first save.
        Engine.SimulateProcessRestart();
        Assert.Equal(id, Device.Id);
    }

    /// <summary>Unlike the system clock, the player cannot change the uptime clock.</summary>
    [Fact]
    public void TheUptimeClockReturnsTheSecondsSinceTheComputerStarted()
    {
        if (!OperatingSystem.IsLinux())
            return;
        // The tuple is evaluated from left to right, so the clock is read between two readings of
        // the system file. The tolerance of 0.02 covers that file's two decimals.
        var (before, now, after) = (Uptime(), UptimeClock.SecondsSinceBoot, Uptime());
        Assert.InRange(now, before - 0.02, after + 0.02);

        static double Uptime() => double.Parse(File.ReadAllText("/proc/uptime").Split(' ')[0]);
    }

    [Fact]
    public void AFileWithASecretCanBeReadOnlyByTheUsersAccount()
    {
        PlayerDataFiles.WriteSecretText("login", "open sesame");
        Assert.Equal("open sesame", PlayerDataFiles.ReadSecretText("login"));
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(PlayerDataFiles.GetPath("login")));
    }

    /// <summary>The sum of four loud sounds is outside the range of a sample.</summary>
    [Theory]
    [InlineData(0.9f, 0.9f, 1)]
    [InlineData(-0.9f, -1, -0.9f)]
    public void TheMixOfSeveralLoudSoundsStaysInTheValidRange(float sample, float min, float max) =>
        Assert.InRange(GetMixOfFourSounds(sample)[IndexOfAudibleSampleInMix], min, max);

    [Theory]
    [InlineData(0.9f)]
    [InlineData(-0.9f)]
    public void SilenceFollowsTheLastSampleOfASound(float sample) => Assert.Equal(0, GetMixOfFourSounds(sample)[IndexOfSilentSampleInMix]);

    /// <summary>
    /// Plays the same clip four times and mixes it into a buffer twice as long. Four samples of 0.9
    /// add up to 3.6, so the mix must be limited to 1, yet be no quieter than one sound.
    /// </summary>
    private static float[] GetMixOfFourSounds(float sampleValue)
    {
        var clip = new AudioClip("loud", [.. Enumerable.Repeat(sampleValue, AudioSamplesPerSound)]);
        for (var i = 0; i < 4; i++)
            Audio.Play(clip);
        var output = new float[2 * AudioSamplesPerSound];
        Audio.MixSamples(output);
        return output;
    }

    [Fact]
    public void AnImageWiderThan4096PixelsIsRejected()
    {
        const int MaxWidth = 4096;
        Assert.NotNull(Sprite.CreateFromPng(EncodePng(MaxWidth)));
        Assert.Null(Sprite.CreateFromPng(EncodePng(MaxWidth + 4)));

        static byte[] EncodePng(int width)
        {
            // The height is one pixel, so only the width can decide: 4096 is accepted and 4100 is
            // not.
            using var bitmap = new SkiaSharp.SKBitmap(width, 1);
            return bitmap.Encode(SkiaSharp.SKEncodedImageFormat.Png, 100).ToArray();
        }
    }

    [Fact]
    public void AnInvalidOrIncompleteImageIsRejected()
    {
        // A PNG header without pixels.
        byte[] header = [.. Convert.FromHexString("89504E470D0A1A0A0000000D49484452000075300000753008020000009E5C8D14")];
        Assert.Null(Sprite.CreateFromPng(header));
        Assert.Null(Sprite.CreateFromPng([1, 2, 3]));
    }
}
