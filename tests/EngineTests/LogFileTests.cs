/*
 * Checks what LogFile keeps on the disk over several sessions, how it limits its size, what it
 * removes from lines, and what also reaches the console. The tests write to a temporary folder,
 * which Dispose deletes. Most of them use WriteWarningsInNewSession, which opens a log, fills it
 * and closes it, so that the text can be read from the disk afterwards. The console test uses the
 * static log instead and must restore the writers that it replaces.
 */
namespace Tests.EngineTests;

public sealed class LogFileTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so the tests do not share a folder.
    /// </summary>
    private readonly string _logFolder = Directory.CreateTempSubdirectory("ribbonroom").FullName;

    public void Dispose() => Directory.Delete(_logFolder, recursive: true);

    private string ReadLogFile(string name) => File.ReadAllText(Path.Combine(_logFolder, name));

    /// <summary>
    /// One call stands for one session of the game. The file is closed at the end so that the lines
    /// are on the disk before a test reads them.
    /// </summary>
    private void WriteWarningsInNewSession(params IEnumerable<string> lines)
    {
        var file = new LogFile(_logFolder);
        foreach (var line in lines)
            file.Write(LogLevel.Warning, line);
        file.Close();
    }

    [Fact]
    public void TheLogContainsThePreviousAndTheLatestSession()
    {
        WriteWarningsInNewSession("the first session");
        WriteWarningsInNewSession("the second session");
        Assert.Contains("the first session", ReadLogFile(LogFile.LatestPath));
        Assert.Contains("Warning: the second session", ReadLogFile(LogFile.LatestPath));
    }

    [Fact]
    public void OldLinesAreDeletedWhenTheLogBecomesTooLargeForAMail()
    {
        // The log consists of the latest file and the full previous one.
        const int BytesOfFullFile = 150_000,
            BytesOfLastLines = 5000,
            Lines = 40_000;
        // The lines have more than 32 bytes each, over 1.2 million together, so most of them must
        // be deleted. Their different numbers prevent them from counting as repetitions of one
        // line.
        WriteWarningsInNewSession(Enumerable.Range(1, Lines).Select(i => $"something happens, for the time {i}"));
        Assert.Contains($"time {Lines}", ReadLogFile(LogFile.LatestPath));
        var bytes = Directory.GetFiles(_logFolder, "*", SearchOption.AllDirectories).Sum(path => new FileInfo(path).Length);
        // The lower limit shows that not too much is deleted. The upper one allows two files of
        // 155,000 bytes, 310,000 in total.
        Assert.InRange(bytes, BytesOfFullFile, 2 * (BytesOfFullFile + BytesOfLastLines));
    }

    [Fact]
    public void AnErrorThatIsLoggedInEveryFrameDoesNotReplaceOlderLines()
    {
        const int MoreLinesThanTheLogKeeps = 40_000;
        // Written in full, the repetitions would take at least 40,000 * 14 = 560,000 bytes. This
        // is more than the log keeps, so the older line survives only if repetitions are not all
        // written.
        WriteWarningsInNewSession(["an older line", .. Enumerable.Repeat("the same error", MoreLinesThanTheLogKeeps)]);
        Assert.Contains("an older line", ReadLogFile(LogFile.LatestPath));
    }

    /// <summary>On Windows, renaming fails while another program reads the file. In this test, a folder already has the new name.</summary>
    [Fact]
    public void TheLogContinuesAfterRenamingItsFileHasFailed()
    {
        const int MoreLinesThanFitIntoOneFile = 4000;
        var obstacle = Directory.CreateDirectory(Path.Combine(_logFolder, LogFile.PreviousPath));
        var file = new LogFile(_logFolder);
        // The file becomes full during this loop while the folder still blocks the new name. The
        // failed renaming must not throw an exception out of Write.
        for (var i = 0; i < MoreLinesThanFitIntoOneFile; i++)
            file.Write(LogLevel.Info, $"something happens, for the time {i}");
        // This deletes only an empty folder, so it would fail if the log had put a file into the
        // obstacle.
        obstacle.Delete();
        file.Write(LogLevel.Info, "a later line");
        file.Close();
        Assert.Contains("a later line", ReadLogFile(LogFile.LatestPath));
    }

    [Theory]
    [InlineData(true, "a message\n", "Warning: no response\n")]
    [InlineData(false, "", "Warning: no response\n")]
    public void TheLogFileContainsAllMessagesButTheConsoleShowsPlayersOnlyWarnings(
        bool isDeveloper,
        string expectedOutput,
        string expectedErrors
    )
    {
        // The log writer and the console are shared by the whole process. They are restored even
        // after an error, so that later tests do not write to the closed writers of this one.
        var (writer, standardOutput, standardError) = (Log.LogWriter, Console.Out, Console.Error);
        using StringWriter output = new() { NewLine = "\n" },
            errors = new() { NewLine = "\n" };
        try
        {
            Console.SetOut(output);
            Console.SetError(errors);
            LogFile.Open(_logFolder, isDeveloper);
            Log.Info("a message");
            Log.Warning("no response");
        }
        finally
        {
            Log.LogWriter = writer;
            Console.SetOut(standardOutput);
            Console.SetError(standardError);
        }
        Assert.Equal(expectedOutput, $"{output}");
        Assert.Equal(expectedErrors, $"{errors}");
        // The log may still have the file open for writing. Sharing the write access lets Windows
        // open it a second time.
        using var file = new StreamReader(
            File.Open(Path.Combine(_logFolder, LogFile.LatestPath), FileMode.Open, FileAccess.Read, FileShare.ReadWrite)
        );
        Assert.Matches("a message\\s+.*Warning: no response\\s*$", file.ReadToEnd());
    }

    [Theory]
    [InlineData("asked with 9f86d081884c7d659a2feaa0c55ad015", "asked with ...")]
    [InlineData("user 0b6d1f6e-4b0e-4e11-9f0a-3c1f2f6d7a10 has none", "user ... has none")]
    [InlineData("Bearer eyJhbGciOiJIUzI1NiJ9.eyJzdWIiOiIxMjM0NTY3ODkwIn0", "Bearer eyJhbGciOiJIUzI1NiJ9....")]
    // A long word without digits is not an id.
    [InlineData("RecurringEventCurrencyConversionPopup: item 11_2", "RecurringEventCurrencyConversionPopup: item 11_2")]
    // HOME stands for the user's home folder.
    [InlineData("HOME/saves is full", "~/saves is full")]
    public void IdsPasswordsAndTheUsersHomeFolderAreRemovedFromTheLog(string line, string expectedLine)
    {
        var home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        // If the path of the home folder is at most one character long, such as "/", it cannot be
        // searched for sensibly. The line then contains the expected "~" from the beginning.
        line = line.Replace("HOME", home.Length > 1 ? home : "~");
        WriteWarningsInNewSession(line);
        // Only the end is compared, because the file may have other text before the level. Equal
        // line endings make the test independent of the platform.
        Assert.EndsWith($"Warning: {expectedLine}\n", ReadLogFile(LogFile.LatestPath).ReplaceLineEndings("\n"));
    }
}
