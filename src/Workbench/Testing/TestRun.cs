using System.Diagnostics;
using System.Text.RegularExpressions;

namespace Workbench;

/// <summary>A process holds one game at a time, so each core gets one. They share the tests out among themselves as they go.</summary>
internal static partial class TestRun
{
    /// <summary>Names the folder in which a process takes its next tests; without it, it runs all that it was told to.</summary>
    public const string TurnsVariable = "RIBBONROOM_TESTS";

    /// <summary>Ends the name of the folder that tells what the tests took before.</summary>
    public const string Before = "-before";

    /// <summary>Follows a number of tests.</summary>
    public const string LeftOut = " tests were left out: they need the game's fonts, which a build fetches where npm is installed";

    private const string Aborted = "Test Run Aborted",
        Results = "--results-directory",
        Memory = "/dev/shm";

    private const long EnoughMemory = 256 << 20;

    private const int Second = 1000,
        SecondsOfPatience = 600;

    [Command("tests DLL [OPTION ...]", "Runs the built tests on all cores; \"dotnet test\" calls it, and its options reach each process")]
    public static int Run(Arguments arguments)
    {
        var library = arguments.Plain[0];
        var logs = Directory.CreateDirectory(Path.Combine(Path.GetDirectoryName(library)!, "logs")).FullName;
        var turns = OpenTurns(logs);
        var scratch = CreateScratch();
        var shares = Enumerable
            .Range(0, Environment.ProcessorCount)
            .Select(share => Task.Run(() => RunShare([library, .. OptionsFor(share, arguments, logs)], turns, scratch)));
        var run = Task.WhenAll(shares);
        TellProgress(run, turns);
        var outputs = run.GetAwaiter().GetResult();
        // A process that was ended may still write there.
        DataFiles.Try("Files of the tests are left over", () => scratch.Delete(recursive: true));
        for (var i = 0; i < outputs.Length; i++)
            File.WriteAllText(Path.Combine(logs, $"{i}.log"), outputs[i]);

        // In the form of a compiler's message, so that the build that called shows it whatever else it hides.
        void Tell(string fault) => Console.WriteLine($"{Path.GetFileName(library)} : error : {fault}, see {logs}");

        var (passed, failed) = (0, 0);
        foreach (var turn in Directory.GetFiles(turns))
        {
            if (ReadTurn(turn) is not [_, var good, var bad])
            {
                Tell($"{Path.GetFileName(turn)} did not end");
                failed++;
                continue;
            }
            (passed, failed) = (passed + int.Parse(good), failed + int.Parse(bad));
        }
        foreach (var output in outputs.Where(output => passed == 0 || arguments.Options.Length > 0 || FailedTest().IsMatch(output)))
            Console.WriteLine(output);
        foreach (var name in outputs.SelectMany(output => FailedTest().Matches(output).Select(test => test.Groups[1].Value)).Distinct())
            Tell($"{name} failed");
        if (ChangedLines.List(Path.Combine(Path.GetDirectoryName(library)!, "Diaries")).ToList() is { Count: > 0 } changes)
            Console.WriteLine($"Recorded passages differ in {changes.Count} lines:\n{string.Join('\n', changes)}");
        // Each process names all of them.
        if (LeftOutTests().Match(outputs[0]) is { Success: true } left)
            Console.WriteLine(left);
        Console.WriteLine($"{passed} passed, {failed} failed");
        if (failed > 0 || passed == 0)
            return 1;
        KeepTurns(turns);
        return 0;
    }

    /// <summary>What the games of tests save is soon deleted. Where it stays in memory, nobody waits for the disk.</summary>
    private static DirectoryInfo CreateScratch()
    {
        try
        {
            if (OperatingSystem.IsLinux() && new DriveInfo(Memory).AvailableFreeSpace > EnoughMemory)
                return Directory.CreateDirectory($"{Memory}/ribbonroom-{Environment.ProcessId}");
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // Not every machine has it, or lets everybody write there.
        }
        return Directory.CreateTempSubdirectory("ribbonroom");
    }

    private static string OpenTurns(string logs)
    {
        Directory.CreateDirectory(Path.Combine(logs, "turns" + Before));
        var turns = Directory.CreateDirectory(Path.Combine(logs, "turns"));
        foreach (var turn in turns.GetFiles())
            turn.Delete();
        return turns.FullName;
    }

    /// <summary>Only a run that went well tells the next one what all tests take: another may have left some out.</summary>
    private static void KeepTurns(string turns) => DataFiles.Try("The next run will not know what each test takes", () =>
        {
            Directory.Delete(turns + Before, recursive: true);
            Directory.Move(turns, turns + Before);
        });

    private static string[] ReadTurn(string turn)
    {
        try
        {
            return File.ReadAllText(turn).Split(' ');
        }
        catch (IOException)
        {
            // A process that was ended still holds it.
            return [];
        }
    }

    private static void TellProgress(Task run, string turns)
    {
        var seconds = EndedIn(turns + Before).ToDictionary(turn => turn.Name, turn => double.Parse(ReadTurn(turn.FullName)[0]));
        while (Task.WaitAny([run], 15 * Second) < 0)
        {
            var ended = EndedIn(turns).ToList();
            var share = 100 * ended.Sum(turn => seconds.GetValueOrDefault(turn.Name)) / seconds.Values.Sum();
            Console.WriteLine($"{(seconds.Count > 0 ? $"{(int)share} % of the" : ended.Count)} tests have ended");
        }
    }

    /// <summary>A test that has ended has written its results. To open the file of another would take it away from whoever runs it.</summary>
    private static IEnumerable<FileInfo> EndedIn(string turns) => new DirectoryInfo(turns).EnumerateFiles().Where(turn => turn.Length > 0);

    /// <summary>Each process has a folder of its own for what it is told to write, or one would write over the other's.</summary>
    private static IEnumerable<string> OptionsFor(int share, Arguments arguments, string logs) =>
        arguments.Text(Results) is { } folder
            ? arguments.Options.Select(word => word == folder ? Path.Combine(folder, $"{share + 1}") : word)
            : [.. arguments.Options, Results, logs];

    private static string RunShare(string[] words, string turns, DirectoryInfo scratch)
    {
        var output = RunProcess(words, turns, scratch);
        if (!output.Contains(Aborted))
            return output;
        // What a crash in native code left undone is told and runs again, and a fault that is always there crashes it again.
        Console.WriteLine($"A process crashed, and another takes its place:\n{output}");
        return output + RunProcess(words, turns, scratch);
    }

    private static string RunProcess(string[] words, string turns, DirectoryInfo scratch)
    {
        var start = new ProcessStartInfo("dotnet") { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment[TurnsVariable] = turns;
        // Windows and Unix name the folder for temporary files differently.
        start.Environment["TMPDIR"] = start.Environment["TMP"] = scratch.FullName;
        // Its words are looked for.
        start.Environment["DOTNET_CLI_UI_LANGUAGE"] = "en";
        // A process lives for two minutes: what runs seldom is not worth compiling twice. The number is hexadecimal.
        start.Environment["DOTNET_TC_CallCountThreshold"] = "200";
        start.Environment["DOTNET_EnableWriteXorExecute"] = "0";
        foreach (var word in (string[])["test", .. words])
            start.ArgumentList.Add(word);
        using var process = Process.Start(start)!;
        var (output, errors) = (process.StandardOutput.ReadToEndAsync(), process.StandardError.ReadToEndAsync());
        // Each test that begins adds a file to the folder. Where none has for so long, what still runs hangs.
        for (var (begun, quiet) = (DateTime.MinValue, 0); !process.WaitForExit(Second); quiet++)
        {
            if (begun != (begun = Directory.GetLastWriteTimeUtc(turns)))
                quiet = 0;
            if (quiet > SecondsOfPatience)
                process.Kill(entireProcessTree: true);
        }
        return output.Result + errors.Result;
    }

    [GeneratedRegex(@"\d+" + LeftOut)]
    private static partial Regex LeftOutTests();

    [GeneratedRegex(@"^ +Failed (.+) \[[^\]]*\]\s*$", RegexOptions.Multiline)]
    private static partial Regex FailedTest();
}
