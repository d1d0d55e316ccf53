using System.Globalization;
using System.Reflection;
using System.Text;
using Xunit.Abstractions;
using Xunit.Sdk;

[assembly: TestFramework("Tests.ParallelTestFramework", "Tests")]

namespace Tests;

/// <summary>
/// Distributes the tests among several processes. Each process runs the next test method that no other has started, the slowest ones first.
/// </summary>
public sealed class ParallelTestFramework(IMessageSink diagnostics) : XunitTestFramework(diagnostics)
{
    protected override ITestFrameworkExecutor CreateExecutor(AssemblyName assembly) =>
        new Executor(
            assembly,
            SourceInformationProvider,
            DiagnosticMessageSink,
            Environment.GetEnvironmentVariable(ParallelTestRun.ProgressFolderEnvironmentVariable)
        );

    private sealed class Executor(AssemblyName assembly, ISourceInformationProvider sources, IMessageSink diagnostics, string? folder)
        : XunitTestFrameworkExecutor(assembly, sources, diagnostics)
    {
        // The base class requires "async void". A message informs the test framework when the tests have ended.
        protected override async void RunTestCases(
            IEnumerable<IXunitTestCase> cases,
            IMessageSink sink,
            ITestFrameworkExecutionOptions options
        )
        {
            if (folder is null)
            {
                base.RunTestCases(cases, sink, options);
                return;
            }
            using var runner = new Runner(TestAssembly, cases, DiagnosticMessageSink, sink, options, folder);
            await runner.RunAsync();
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
            foreach (
                var method in methods.OrderByDescending(method =>
                    GetPreviousTestDurationSeconds(method.Key) ?? EstimateTestDurationSeconds(method)
                )
            )
            {
                using var resultFile = TryLockTestResultFile(method.Key);
                if (resultFile is null)
                    continue;
                var summary = await RunTestCollectionAsync(bus, method.First().TestMethod.TestClass.TestCollection, method, stop);
                var passed = summary.Total - summary.Failed - summary.Skipped;
                resultFile.Write(
                    Encoding.ASCII.GetBytes(string.Create(CultureInfo.InvariantCulture, $"{summary.Time} {passed} {summary.Failed}"))
                );
                all.Aggregate(summary);
            }
            return all;
        }

        /// <summary>
        /// Locks the result file of a test method while its tests run. Afterwards, the file contains their duration and results. An empty
        /// file that is not locked means that the process has crashed.
        /// </summary>
        /// <returns>Null if another process runs the method or has run it.</returns>
        private FileStream? TryLockTestResultFile(string testMethodName)
        {
            try
            {
                var file = File.Open(Path.Combine(folder, testMethodName), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
                if (file.Length == 0)
                    return file;
                file.Dispose();
            }
            catch (IOException) { }
            return null;
        }

        private double? GetPreviousTestDurationSeconds(string testMethodName) =>
            Path.Combine(folder + ParallelTestRun.PreviousRunFolderSuffix, testMethodName) is var file
            && File.Exists(file)
            && double.TryParse(File.ReadAllText(file).Split(' ')[0], CultureInfo.InvariantCulture, out var seconds)
                ? seconds
                : null;

        // A new clone has no previous run.
        private static double EstimateTestDurationSeconds(IEnumerable<IXunitTestCase> cases) =>
            cases.Sum(each => each.TestMethod.Method.GetCustomAttributes(typeof(SlowTestAttribute)).Any() ? 20 : 1);
    }
}

/// <summary>
/// Marks a test of more than five seconds that has few cases. It starts early, so that no process has to wait for it at the end.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class SlowTestAttribute : Attribute;
