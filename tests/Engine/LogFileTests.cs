/*
 * Tests the log on a real folder: how much it keeps, what it leaves out, and what also reaches the
 * console. xUnit builds a new instance for each case and disposes it afterwards, so each case has
 * a temporary folder of its own. Write plays one whole run, from opening the log to closing it,
 * and Read looks at what is left.
 */
namespace Tests.EngineTests;

public sealed class LogFileTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("ribbonroom").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    private string Read(string name) => File.ReadAllText(Path.Combine(_folder, name));

    private void Write(params IEnumerable<string> lines)
    {
        var file = new LogFile(_folder);
        foreach (var line in lines)
            file.Write(LogLevel.Warning, line);
        file.Close();
    }

    [Fact]
    public void The_last_runs_are_kept_and_no_more_than_a_mail_can_carry()
    {
        Write("the first run");
        Write("the second run");
        Assert.Contains("the first run", Read(LogFile.LatestPath));
        Assert.Contains("Warning: the second run", Read(LogFile.LatestPath));

        // About 1.47 million characters, far above the upper bound below, so old text must go
        // while the last line stays. The lower bound guards against dropping nearly all of it at
        // once.
        Write(Enumerable.Range(0, 40_000).Select(i => $"something happens, for the time {i}"));
        Assert.Contains("time 39999", Read(LogFile.LatestPath));
        Assert.InRange(
            Directory.GetFiles(_folder, "*", SearchOption.AllDirectories).Sum(path => new FileInfo(path).Length),
            150_000,
            310_000
        );
    }

    [Fact]
    public void What_fails_in_every_frame_pushes_nothing_out()
    {
        // The repeats alone come to 320,000 characters, enough to push the first line out if each
        // were written.
        Write(["what led to it", .. Enumerable.Repeat("it fails", 40_000)]);
        Assert.Contains("what led to it", Read(LogFile.LatestPath));
    }

    /// <summary>Windows renames no file that another program reads. A folder in its place stands in for that.</summary>
    [Fact]
    public void ALogThatIsHeldGoesOnAfterwards()
    {
        var obstacle = Directory.CreateDirectory(Path.Combine(_folder, LogFile.PreviousPath));
        var file = new LogFile(_folder);
        for (var i = 0; i < 4000; i++)
            file.Write(LogLevel.Info, $"something happens, for the time {i}");
        // Without recursion this fails on a folder that is not empty, so the log must have put
        // nothing into it.
        obstacle.Delete();
        file.Write(LogLevel.Info, "she merges");
        file.Close();
        Assert.Contains("she merges", Read(LogFile.LatestPath));
    }

    [Theory]
    [InlineData(true, "she merges\n", "Warning: no answer\n")]
    [InlineData(false, "", "Warning: no answer\n")]
    public void PlayersReadOnTheConsoleOnlyWhatIsWrong(bool isDeveloper, string told, string complained)
    {
        // Log and console are shared by the whole process, so they are put back in finally, before
        // an assert can fail.
        var (sink, output, error) = (Log.Writer, Console.Out, Console.Error);
        using StringWriter usual = new() { NewLine = "\n" },
            wrong = new() { NewLine = "\n" };
        try
        {
            Console.SetOut(usual);
            Console.SetError(wrong);
            LogFile.Open(_folder, isDeveloper);
            Log.Info("she merges");
            Log.Warning("no answer");
        }
        finally
        {
            Log.Writer = sink;
            Console.SetOut(output);
            Console.SetError(error);
        }
        Assert.Equal((told, complained), ($"{usual}", $"{wrong}"));
        // The log is still open for writing, and Windows refuses a reader that does not share
        // write access.
        using var file = new StreamReader(
            File.Open(Path.Combine(_folder, LogFile.LatestPath), FileMode.Open, FileAccess.Read, FileShare.ReadWrite)
        );
        Assert.Matches("she merges\\s+.*Warning: no answer\\s*$", file.ReadToEnd());
    }

    /// <summary>
    /// In the Bearer row the text up to the first dot stays, so that dot and the three of the cut
    /// make four. The long name made of letters alone must stay whole.
    /// </summary>
    [Theory]
    [InlineData("asked with 9f86d081884c7d659a2feaa0c55ad015", "asked with ...")]
    [InlineData("user 0b6d1f6e-4b0e-4e11-9f0a-3c1f2f6d7a10 has none", "user ... has none")]
    [InlineData("Bearer eyJhbGciOiJIUzI1NiJ9.eyJzdWIiOiIxMjM0NTY3ODkwIn0", "Bearer eyJhbGciOiJIUzI1NiJ9....")]
    [InlineData("RecurringEventCurrencyConversionPopup: item 11_2", "RecurringEventCurrencyConversionPopup: item 11_2")]
    [InlineData("HOME/saves is full", "~/saves is full")]
    public void Neither_ids_nor_passwords_nor_the_users_name_are_written(string line, string written)
    {
        var home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        // Where there is no home folder, or only a root of one sign, the line gets the expected
        // text from the start.
        line = line.Replace("HOME", home.Length > 1 ? home : "~");
        Write(line);
        Assert.EndsWith($"Warning: {written}\n", Read(LogFile.LatestPath).ReplaceLineEndings("\n"));
    }
}
