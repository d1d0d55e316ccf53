using System.Globalization;
using System.Reflection;
using System.Text;
using Xunit.Abstractions;
using Xunit.Sdk;

[assembly: TestFramework("Tests.SharedRun", "Tests")]

namespace Tests;

/// <summary>
/// Where several processes run the tests, each takes the next method that no other has taken, those first that took longest the last time.
/// </summary>
public sealed class SharedRun(IMessageSink diagnostics) : XunitTestFramework(diagnostics)
{
    protected override ITestFrameworkExecutor CreateExecutor(AssemblyName assembly) =>
        new Executor(
            assembly,
            SourceInformationProvider,
            DiagnosticMessageSink,
            Environment.GetEnvironmentVariable(ParallelTestRun.ProgressFolderVariable)
        );

    private sealed class Executor(AssemblyName assembly, ISourceInformationProvider sources, IMessageSink diagnostics, string? folder)
        : XunitTestFrameworkExecutor(assembly, sources, diagnostics)
    {
        // The signature is the framework's, which hears of the end by a message.
        protected override async void RunTestCases(
            IEnumerable<IXunitTestCase> cases,
            IMessageSink sink,
            ITestFrameworkExecutionOptions options
        )
        {
            cases = ThoseThatCanRun(cases);
            if (folder is null)
            {
                base.RunTestCases(cases, sink, options);
                return;
            }
            using var runner = new Runner(TestAssembly, cases, DiagnosticMessageSink, sink, options, folder);
            await runner.RunAsync();
        }

        private List<IXunitTestCase> ThoseThatCanRun(IEnumerable<IXunitTestCase> cases)
        {
            var all = cases.ToList();
            if (!Font.AreGameFontsInstalled && all.RemoveAll(one => Has<NeedsFontsAttribute>(one.TestMethod)) is > 0 and var count)
                DiagnosticMessageSink.OnMessage(new DiagnosticMessage($"{count}{ParallelTestRun.SkippedTestsMessage}"));
            return all;
        }
    }

    private sealed class Runner(
        ITestAssembly assembly,
        IEnumerable<IXunitTestCase> cases,
        IMessageSink diagnostics,
        IMessageSink sink,
        ITestFrameworkExecutionOptions options,
        string folder
    ) : XunitTestAssemblyRunner(assembly, cases, diagnostics, sink, options)
    {
        protected override async Task<RunSummary> RunTestCollectionsAsync(IMessageBus bus, CancellationTokenSource stop)
        {
            var all = new RunSummary();
            var methods = TestCases.GroupBy(each => $"{each.TestMethod.TestClass.Class.Name}.{each.TestMethod.Method.Name}");
            foreach (var method in methods.OrderByDescending(method => SecondsBefore(method.Key) ?? GuessSeconds(method)))
            {
                using var turn = Take(method.Key);
                if (turn is null)
                    continue;
                var summary = await RunTestCollectionAsync(bus, method.First().TestMethod.TestClass.TestCollection, method, stop);
                var passed = summary.Total - summary.Failed - summary.Skipped;
                turn.Write(
                    Encoding.ASCII.GetBytes(string.Create(CultureInfo.InvariantCulture, $"{summary.Time} {passed} {summary.Failed}"))
                );
                all.Aggregate(summary);
            }
            return all;
        }

        /// <summary>
        /// The file stays locked while the tests run, and tells their seconds and results afterwards. What a crash left empty is free again.
        /// </summary>
        private FileStream? Take(string method)
        {
            try
            {
                var turn = File.Open(Path.Combine(folder, method), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
                if (turn.Length == 0)
                    return turn;
                turn.Dispose();
            }
            catch (IOException)
            {
                // Another process runs it.
            }
            return null;
        }

        private double? SecondsBefore(string method) =>
            Path.Combine(folder + ParallelTestRun.PreviousRunSuffix, method) is var file
            && File.Exists(file)
            && double.TryParse(File.ReadAllText(file).Split(' ')[0], CultureInfo.InvariantCulture, out var seconds)
                ? seconds
                : null;

        // In a fresh clone nobody knows.
        private static double GuessSeconds(IEnumerable<IXunitTestCase> cases) =>
            cases.Sum(each => Has<TakesLongAttribute>(each.TestMethod) ? 20 : 1);
    }

    private static bool Has<T>(ITestMethod method) => method.Method.GetCustomAttributes(typeof(T)).Any();
}

/// <summary>Marks a test of more than five seconds that has few cases. Begun last, it would keep all processes but one waiting.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class TakesLongAttribute : Attribute;

/// <summary>Marks a test that counts on how long the game's letters make a text, or how they look. Where the fonts are missing it is left out.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class NeedsFontsAttribute : Attribute;
