using System.Diagnostics;
using System.Text.RegularExpressions;

namespace Workbench;

/// <summary>Runs the tests in one process for each core, because a process can run only one game at a time.</summary>
internal static partial class ParallelTestRun
{
    /// <summary>The folder in which the processes mark the tests they have started, so that no test runs twice.</summary>
    public const string ProgressFolderEnvironmentVariable = "RIBBONROOM_TESTS";

    /// <summary>The suffix of the folder with the test durations of the previous run.</summary>
    public const string PreviousRunFolderSuffix = "-before";

    private const string TestRunAbortedMessage = "Test Run Aborted",
        NoMatchingTestMessage = "No test matches",
        ResultsFolderOption = "--results-directory",
        RamDiskFolder = "/dev/shm";

    private const long MinFreeRamDiskBytes = 256 << 20;

    private const int MsPerSecond = 1000,
        HangTimeoutSeconds = 600;

    [Command(
        "tests DLL [DLL ...] [OPTION ...]",
        "Runs the built tests on all cores. \"dotnet test\" calls this.",
        "DLL  The library with the tests of the game. Further libraries need no game, so one process is enough for each",
        "OPTION  An option of \"dotnet test\", such as --filter"
    )]
    public static int Run(CommandArguments arguments)
    {
        var library = arguments.PositionalArguments[0];
        var logs = Directory.CreateDirectory(Path.Combine(Path.GetDirectoryName(library)!, "logs")).FullName;
        var progressFolder = CreateProgressFolder(logs);
        var tempFolder = CreateTempFolder();
        var processes = Enumerable
            .Range(0, Environment.ProcessorCount)
            .Select(index =>
                Task.Run(() =>
                    RunTestProcessWithRetry([library, .. GetTestProcessOptions(index, arguments, logs)], progressFolder, tempFolder)
                )
            );
        var librariesWithoutGame = arguments.PositionalArguments[1..];
        var processesWithoutGame = librariesWithoutGame.Select(
            (library, index) =>
                Task.Run(() =>
                    RunTestProcess(
                        [library, .. GetTestProcessOptions(Environment.ProcessorCount + index, arguments, logs)],
                        progressFolder,
                        tempFolder
                    )
                )
        );
        var run = Task.WhenAll(processes.Concat(processesWithoutGame));
        PrintProgress(run, progressFolder);
        var outputs = run.GetAwaiter().GetResult();
        // A killed process may still be writing files in this folder, so the deletion can fail.
        PlayerDataFiles.TryFileActionOrLogError("The temporary files of the tests cannot be deleted", () =>
            tempFolder.Delete(recursive: true)
        );
        for (var i = 0; i < outputs.Length; i++)
            File.WriteAllText(Path.Combine(logs, $"{i}.log"), outputs[i]);

        // Prints in the format of a compiler error, because the calling build always shows these.
        void PrintError(string error) => Console.WriteLine($"{Path.GetFileName(library)} : error : {error}, see {logs}");

        var passedCount = 0;
        var failedCount = 0;
        foreach (var test in Directory.GetFiles(progressFolder))
        {
            if (ReadDurationAndTestCounts(test) is [_, var passed, var failed])
            {
                passedCount += int.Parse(passed);
                failedCount += int.Parse(failed);
            }
            else
            {
                PrintError($"{Path.GetFileName(test)} did not finish");
                failedCount++;
            }
        }
        foreach (var (name, output) in librariesWithoutGame.Zip(outputs[Environment.ProcessorCount..]))
        {
            if (output.Contains(NoMatchingTestMessage))
                continue;
            var counts = TestCountsRegex().Match(output);
            if (!counts.Success)
                PrintError($"{Path.GetFileName(name)} did not finish");
            failedCount += counts.Success ? int.Parse(counts.Groups["failed"].Value) : 1;
            passedCount += counts.Success ? int.Parse(counts.Groups["passed"].Value) : 0;
        }
        var printsAllOutputs = passedCount == 0 || arguments.OptionsAndValues.Length > 0;
        foreach (var output in outputs.Where(output => printsAllOutputs || FailedTestRegex().IsMatch(output)))
            Console.WriteLine(output);
        var failedTests = outputs.SelectMany(output => FailedTestRegex().Matches(output)).Select(match => match.Groups[1].Value);
        foreach (var name in failedTests.Distinct())
            PrintError($"{name} failed");
        var changedLines = SnapshotDiff.FindChangedLines(Path.Combine(Path.GetDirectoryName(library)!, "Diaries")).ToList();
        if (changedLines.Count > 0)
            Console.WriteLine(
                $"Recorded scenarios differ in {changedLines.Count} kinds of lines (\"gone\" is expected, \"new\" is the current result):\n{string.Join('\n', changedLines)}"
            );
        var skippedCount = outputs
            .SelectMany(output => TestCountsRegex().Matches(output))
            .Sum(counts => int.Parse(counts.Groups["skipped"].Value));
        if (skippedCount > 0)
            Console.WriteLine(
                $"{skippedCount} tests were skipped: they need the game's fonts, which a build downloads if npm is installed"
            );
        Console.WriteLine($"{passedCount} passed, {failedCount} failed");
        if (failedCount > 0 || passedCount == 0)
            return 1;
        SaveTestDurationsForNextRun(progressFolder);
        return 0;
    }

    /// <summary>Creates a folder for the files of the tested games, in memory if possible, because the disk is slow.</summary>
    private static DirectoryInfo CreateTempFolder()
    {
        try
        {
            if (OperatingSystem.IsLinux() && new DriveInfo(RamDiskFolder).AvailableFreeSpace > MinFreeRamDiskBytes)
                return Directory.CreateDirectory($"{RamDiskFolder}/ribbonroom-{Environment.ProcessId}");
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // Some systems have no RAM disk, or do not let every user write there.
        }
        return Directory.CreateTempSubdirectory("ribbonroom");
    }

    private static string CreateProgressFolder(string logFolder)
    {
        Directory.CreateDirectory(Path.Combine(logFolder, "turns" + PreviousRunFolderSuffix));
        var folder = Directory.CreateDirectory(Path.Combine(logFolder, "turns"));
        foreach (var file in folder.GetFiles())
            file.Delete();
        return folder.FullName;
    }

    /// <summary>Called only after a successful run, because a failed run may have skipped tests.</summary>
    private static void SaveTestDurationsForNextRun(string progressFolder) =>
        PlayerDataFiles.TryFileActionOrLogError("The test durations cannot be saved, so the next run cannot show its progress", () =>
        {
            Directory.Delete(progressFolder + PreviousRunFolderSuffix, recursive: true);
            Directory.Move(progressFolder, progressFolder + PreviousRunFolderSuffix);
        });

    private static string[] ReadDurationAndTestCounts(string file)
    {
        try
        {
            return File.ReadAllText(file).Split(' ');
        }
        catch (IOException)
        {
            // A killed process still has the file open.
            return [];
        }
    }

    private static void PrintProgress(Task testRun, string progressFolder)
    {
        var secondsByTest = GetFilesOfFinishedTests(progressFolder + PreviousRunFolderSuffix)
            .ToDictionary(test => test.Name, test => double.Parse(ReadDurationAndTestCounts(test.FullName)[0]));
        while (Task.WaitAny([testRun], 15 * MsPerSecond) < 0)
        {
            var finishedTests = GetFilesOfFinishedTests(progressFolder).ToList();
            var finishedSeconds = finishedTests.Sum(test => secondsByTest.GetValueOrDefault(test.Name));
            var progress =
                secondsByTest.Count > 0
                    ? $"{(int)(100 * finishedSeconds / secondsByTest.Values.Sum())} % of the"
                    : $"{finishedTests.Count}";
            Console.WriteLine($"{progress} tests have ended");
        }
    }

    /// <summary>Only the files of finished tests have content. Opening the others would disturb their process.</summary>
    private static IEnumerable<FileInfo> GetFilesOfFinishedTests(string progressFolder) =>
        new DirectoryInfo(progressFolder).EnumerateFiles().Where(file => file.Length > 0);

    /// <summary>Returns the options for a test process, which gets its own results folder.</summary>
    private static IEnumerable<string> GetTestProcessOptions(int processIndex, CommandArguments arguments, string logFolder)
    {
        var resultsFolder = arguments.FindOptionValue(ResultsFolderOption);
        if (resultsFolder == null)
            return [.. arguments.OptionsAndValues, ResultsFolderOption, logFolder];
        var processFolder = Path.Combine(resultsFolder, $"{processIndex + 1}");
        return arguments.OptionsAndValues.Select(word => word == resultsFolder ? processFolder : word);
    }

    private static string RunTestProcessWithRetry(string[] commandLineWords, string progressFolder, DirectoryInfo tempFolder)
    {
        var output = RunTestProcess(commandLineWords, progressFolder, tempFolder);
        if (!output.Contains(TestRunAbortedMessage))
            return output;
        // After a crash in native code, a new process runs the remaining tests.
        Console.WriteLine($"A test process crashed. A new one runs the remaining tests. Its output was:\n{output}");
        return output + RunTestProcess(commandLineWords, progressFolder, tempFolder);
    }

    private static string RunTestProcess(string[] commandLineWords, string progressFolder, DirectoryInfo tempFolder)
    {
        using var process = Process.Start(CreateTestProcessInfo(commandLineWords, progressFolder, tempFolder))!;
        var output = process.StandardOutput.ReadToEndAsync();
        var errors = process.StandardError.ReadToEndAsync();
        WaitForExitOrKill(process, progressFolder);
        return output.Result + errors.Result;
    }

    private static ProcessStartInfo CreateTestProcessInfo(string[] commandLineWords, string progressFolder, DirectoryInfo tempFolder)
    {
        var start = new ProcessStartInfo("dotnet") { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment[ProgressFolderEnvironmentVariable] = progressFolder;
        start.Environment["TMPDIR"] = tempFolder.FullName;
        start.Environment["TMP"] = tempFolder.FullName;
        // The output is searched for English messages.
        start.Environment["DOTNET_CLI_UI_LANGUAGE"] = "en";
        // Lets .NET optimize fewer methods, because a process runs only for two minutes. The number is hexadecimal.
        start.Environment["DOTNET_TC_CallCountThreshold"] = "200";
        start.Environment["DOTNET_EnableWriteXorExecute"] = "0";
        start.ArgumentList.Add("test");
        foreach (var word in commandLineWords)
            start.ArgumentList.Add(word);
        return start;
    }

    /// <summary>Each test adds a file to the folder when it starts. If there is no new file for a long time, the process hangs.</summary>
    private static void WaitForExitOrKill(Process process, string progressFolder)
    {
        var lastTestStart = DateTime.MinValue;
        var idleSeconds = 0;
        while (!process.WaitForExit(MsPerSecond))
        {
            var testStart = Directory.GetLastWriteTimeUtc(progressFolder);
            if (testStart != lastTestStart)
                idleSeconds = 0;
            lastTestStart = testStart;
            if (idleSeconds > HangTimeoutSeconds)
                process.Kill(entireProcessTree: true);
            idleSeconds++;
        }
    }

    [GeneratedRegex(@"Failed: +(?<failed>\d+), Passed: +(?<passed>\d+), Skipped: +(?<skipped>\d+)")]
    private static partial Regex TestCountsRegex();

    [GeneratedRegex(@"^ +Failed (.+) \[[^\]]*\]\s*$", RegexOptions.Multiline)]
    private static partial Regex FailedTestRegex();
}
