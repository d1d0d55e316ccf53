using Tests.ShopTests;

namespace Tests.StartupTests;

/// <summary>Another program, such as a scanner or a backup, holds the player's files for a while.</summary>
public sealed class HeldFileTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("ribbonroom").FullName;

    [Theory]
    [InlineData("store.json", 3)]
    [InlineData("store.json", 10)]
    [InlineData("store.json", 60)]
    [InlineData("store.previous.json", 60)]
    [InlineData("device-id", 3)]
    [InlineData("device-id", 60)]
    [InlineData("account.json", 60)]
    [InlineData("all_config_data.txt", 60)]
    [InlineData("", 3)]
    [InlineData("", 60)]
    public void AStartWaitsOrRefusesAndNothingIsLost(string name, int seconds)
    {
        var id = PlayFirst();
        using (var game = new HeadlessGame(_folder))
        {
            Hold(name, seconds);
            // Each try is a new process.
            var refusals = 0;
            while (!IsOpened(game))
                refusals++;
            Assert.Equal(seconds > 8, refusals > 0);
            game.Start();
            Assert.Equal((222, id, false), (game.User.Coin, Device.Id, Store.WasRestoredFromPreviousFile));
            game.Restart();
            Assert.Equal((222, id), (game.User.Coin, Device.Id));
        }
        Assert.False(Directory.Exists($"{_folder}/{DataFiles.DamagedFolder}"));
    }

    [Theory]
    [InlineData(3)]
    [InlineData(10)]
    [InlineData(60)]
    public void InPlayTheGameGoesOnAndSavesOnceTheFilesAreFree(int seconds)
    {
        var id = PlayFirst();
        using var game = new HeadlessGame(_folder).Start();
        Hold("", seconds);
        game.User.ChangeCoin(1000);
        game.Merge();
        game.Master.LeaderboardController.MarkNameChosen();
        game.RunFor(seconds + 4);
        Assert.False(Store.HasFlushFailed);
        game.Crash();
        Assert.Equal((1222, id), (game.User.Coin, Device.Id));
        Assert.True(game.Master.LeaderboardController.LeaderboardEntity.is_temp_name_setted);
    }

    /// <summary>Windows renames no file that is open elsewhere.</summary>
    [Fact]
    public void NobodyHearsOfAScannerThatOpensEachNewFile()
    {
        PlayFirst();
        using var game = new HeadlessGame(_folder).Start();
        DateTime? free = null;
        DataFiles.IsHeldByOtherProgram = file =>
        {
            if (!file.EndsWith(".new"))
                return false;
            free ??= Device.UtcNow.AddSeconds(1);
            if (Device.UtcNow < free)
                return true;
            free = null;
            return false;
        };
        game.User.ChangeCoin(1000);
        game.Merge();
        for (var second = 0; second < 70; second++)
        {
            game.RunFor(1);
            Assert.False(Store.HasFlushFailed);
        }
        game.Crash();
        Assert.Equal(1222, game.User.Coin);
    }

    [Fact]
    public void ClosingWaitsForAFileThatIsHeldForAMoment()
    {
        PlayFirst();
        using var game = new HeadlessGame(_folder).Start();
        game.User.ChangeCoin(1000);
        Hold(Store.FileName, 2);
        game.Restart();
        Assert.Equal(1222, game.User.Coin);
    }

    [Fact]
    public void ADamagedFileIsNotOverwrittenBeforeItIsKeptAside()
    {
        PlayFirst();
        File.WriteAllText($"{_folder}/{Store.FileName}", "spoilt");
        Directory.CreateDirectory($"{_folder}/{DataFiles.DamagedFolder}.new");
        File.WriteAllText($"{_folder}/{DataFiles.DamagedFolder}", "in the way");
        using var game = new HeadlessGame(_folder).Start();
        game.RunFor(5);
        Assert.True(Store.HasFlushFailed);
        Assert.Equal("spoilt", File.ReadAllText($"{_folder}/{Store.FileName}"));

        File.Delete($"{_folder}/{DataFiles.DamagedFolder}");
        game.RunFor(5);
        Assert.False(Store.HasFlushFailed);
        Assert.Contains(Directory.GetFiles($"{_folder}/{DataFiles.DamagedFolder}"), file => File.ReadAllText(file) == "spoilt");
    }

    [Fact]
    public void TheCopyForSupportMayStayOpenElsewhere()
    {
        using var game = new HeadlessGame(_folder).Start();
        SupportMail.Open();
        game.Close();
        Hold("support-save", 60);
        Assert.True(IsOpened(game));
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    private static void Hold(string name, double seconds)
    {
        var end = Device.UtcNow.AddSeconds(seconds);
        DataFiles.IsHeldByOtherProgram = file => file.Contains(name) && Device.UtcNow < end;
    }

    private static bool IsOpened(HeadlessGame game)
    {
        try
        {
            game.RestartProcess();
            return true;
        }
        catch (UnreadableFileException)
        {
            return false;
        }
    }

    private string PlayFirst()
    {
        using var game = new HeadlessGame(_folder).Start();
        game.User.Coin = 222;
        game.Master.LeaderboardController.MarkNameChosen();
        game.Close();
        return Device.Id;
    }
}
