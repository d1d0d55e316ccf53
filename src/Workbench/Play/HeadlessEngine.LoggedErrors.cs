/*
 * Collects what the game logs and turns errors into exceptions: RunFrames calls ThrowLoggedErrors
 * after each frame, which first sets aside errors containing ExpectedErrorText.
 */
namespace Workbench;

public partial class HeadlessEngine
{
    private void OnMessageLogged(LogLevel level, string text)
    {
        // Background jobs may log from other threads.
        lock (LogMessages)
        {
            LogMessages.Add(level == LogLevel.Info ? text : $"{level}: {text}");
            if (level == LogLevel.Error)
                LoggedErrors.Add(text);
            else if (PrintsLog)
                Log.WriteToConsole(level, text);
        }
    }

    private void MarkErrorsAsExpected(string errorText)
    {
        LoggedExpectedErrors.AddRange(LoggedErrors.Where(error => error.Contains(errorText)));
        LoggedErrors.RemoveAll(error => error.Contains(errorText));
    }

    private void ThrowLoggedErrors()
    {
        if (ExpectedErrorText != null)
            MarkErrorsAsExpected(ExpectedErrorText);
        if (LoggedErrors.Count == 0)
            return;
        var report = string.Join("\n", LoggedErrors.Distinct().Take(5));
        // Cleared before throwing, or the next frame would throw the same errors again.
        LoggedErrors.Clear();
        throw new HeadlessGameException(report);
    }
}
