using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text.RegularExpressions;

namespace Workbench;

/// <summary>
/// A process holds one game at a time and has to warm up, so the classes of tests are dealt out to three processes a core: the longest first,
/// each to the one with least to do. Who is done takes the next.
/// </summary>
internal static partial class TestRun
{
    private const string Aborted = "Test Run Aborted";

    [Command("tests DLL FOLDER", "Runs the built tests of a folder on all cores; \"dotnet test\" calls it")]
    public static int Run(Arguments arguments)
    {
        var (library, folder) = (arguments.Plain[0], arguments.Plain[1]);
        var logs = Directory.CreateDirectory(Path.Combine(Path.GetDirectoryName(library)!, "logs")).FullName;
        var shares = Deal(folder, 3 * Environment.ProcessorCount);
        var outputs = new string[shares.Count];
        var oneByOne = Partitioner.Create(Enumerable.Range(0, shares.Count), EnumerablePartitionerOptions.NoBuffering);
        Parallel.ForEach(oneByOne, new() { MaxDegreeOfParallelism = Environment.ProcessorCount }, i =>
        {
            outputs[i] = RunShare(library, string.Join('|', shares[i]), logs);
            // A crash in native code takes all results of its process along. It is told, and a fault that is always there crashes it again.
            if (outputs[i].Contains(Aborted))
            {
                Console.WriteLine($"A process crashed, and its tests run again:\n{outputs[i]}");
                outputs[i] = RunShare(library, string.Join('|', shares[i]), logs);
            }
            File.WriteAllText(Path.Combine(logs, $"{i}.log"), outputs[i]);
        });

        var (passed, failed) = (0, 0);
        foreach (var output in outputs)
        {
            // A share of a small folder may be nothing but what its tests use.
            if (output.Contains("No test matches"))
                continue;
            var summary = Summary().Match(output);
            if (!summary.Success || output.Contains(Aborted))
                failed++;
            if (summary.Success)
                (passed, failed) = (passed + int.Parse(summary.Groups[2].Value), failed + int.Parse(summary.Groups[1].Value));
            if (!summary.Success || output.Contains("  Failed "))
                Console.WriteLine(output);
        }
        // In the form of a compiler's message, so that the build that called shows it whatever else it hides.
        foreach (var name in outputs.SelectMany(output => FailedTest().Matches(output).Select(test => test.Groups[1].Value)).Distinct())
            Console.WriteLine($"{Path.GetFileName(library)} : error : {name} failed, see {logs}");
        Console.WriteLine($"{passed} passed, {failed} failed");
        return failed == 0 && passed > 0 ? 0 : 1;
    }

    private static List<List<string>> Deal(string folder, int count)
    {
        var shares = Enumerable.Range(0, count).Select(_ => (Filters: new List<string>(), Lines: new List<int>())).ToList();
        // By class, because some folders take ten times as long as others. A class may lie in several files.
        var classes =
            from file in Directory.EnumerateFiles(folder, "*.cs", SearchOption.AllDirectories)
            let text = File.ReadAllText(file)
            where Namespace().IsMatch(text)
            from name in Class().Matches(text).Select(found => found.Groups[1].Value).Distinct()
            group text.Count(letter => letter == '\n') by $"FullyQualifiedName~{Namespace().Match(text).Groups[1].Value}.{name}.";
        foreach (var each in classes.OrderByDescending(lines => lines.Sum()).ThenBy(lines => lines.Key))
        {
            var (filters, lines) = shares.MinBy(share => share.Lines.Sum());
            filters.Add(each.Key);
            lines.Add(each.Sum());
        }
        return [.. shares.OrderByDescending(share => share.Lines.Sum()).Select(share => share.Filters).Where(filters => filters.Count > 0)];
    }

    private static string RunShare(string library, string filter, string logs)
    {
        var start = new ProcessStartInfo("dotnet") { RedirectStandardOutput = true, RedirectStandardError = true };
        string[] limits = ["--blame-hang-timeout", "4m", "--blame-hang-dump-type", "none", "--results-directory", logs];
        foreach (var word in (string[])["test", library, "--filter", filter, .. limits])
            start.ArgumentList.Add(word);
        using var process = Process.Start(start)!;
        var errors = process.StandardError.ReadToEndAsync();
        var output = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        return output + errors.Result;
    }

    [GeneratedRegex(@"^namespace (Tests[\w.]*)", RegexOptions.Multiline)]
    private static partial Regex Namespace();

    // No test lies in a class within another, which is indented.
    [GeneratedRegex(@"^(?:\w+ )*class (\w+)", RegexOptions.Multiline)]
    private static partial Regex Class();

    [GeneratedRegex(@"^(?:Passed|Failed)! +- Failed: +(\d+), Passed: +(\d+)", RegexOptions.Multiline)]
    private static partial Regex Summary();

    [GeneratedRegex(@"^ +Failed (.+) \[[^\]]*\]\s*$", RegexOptions.Multiline)]
    private static partial Regex FailedTest();
}
