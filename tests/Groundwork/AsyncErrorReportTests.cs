namespace Tests.GroundworkTests;

/// <summary>The analytics service accepts only about a hundred characters.</summary>
public class AsyncErrorReportTests
{
    private const int MaxMessageLength = 90;

    [Fact]
    public void TheReportOfALongErrorMessageIsShortened()
    {
        using var game = new HeadlessGame { ExpectedErrorText = "a long message" };
        var reports = new RecordedBusEvents<AnalyticsEvents.AsyncOperationFailed>();
        const int MessageLength = 200,
            MaxLengthOfJsonFields = 40;
        new AsyncCallerStackTrace("test").LogErrorWithOriginalStack("a long message".PadRight(MessageLength, '.'));
        var report = JsonConvert.SerializeObject(Assert.Single(reports));
        Assert.InRange(report.Length, MaxMessageLength, MaxMessageLength + MaxLengthOfJsonFields);
    }

    [Fact]
    public void TheReportOfAFailedTaskNamesTheMethodAndIsShortened()
    {
        using var game = new HeadlessGame();
        var reports = new RecordedBusEvents<AnalyticsEvents.AsyncOperationFailed>();
        _ = AsyncResultLogger.RunAndLogResult(Task.FromException<int>(new InvalidOperationException(new string('x', 500))));
        // The logged error would fail the test.
        game.LoggedErrors.Clear();
        var message = Assert.Single(reports).ExceptionMessage;
        Assert.StartsWith($"Error at {nameof(AsyncErrorReportTests)}.", message);
        Assert.Equal(MaxMessageLength, message.Length);
    }

    [Fact]
    public void TheCallerOfAFailedTaskGetsItsException()
    {
        using var game = new HeadlessGame();
        var error = new InvalidOperationException("a failed task");
        var task = AsyncResultLogger.RunAndLogResult(Task.FromException<int>(error));
        // The logged error would fail the test.
        game.LoggedErrors.Clear();
        Assert.Same(error, task.Exception!.InnerException);
    }
}
