/*
 * Turns content download events into two analytics reports with the same fields. The constructor
 * registers both with opposite filters on IsStart, so an event passes exactly one of them.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class DownloadReports : AnalyticsReportGroup
{
    /// <summary>
    /// 1 &lt;&lt; 20 is 1,048,576. As a double it keeps fractions: 1,572,864 bytes are reported as
    /// 1.5.
    /// </summary>
    private const double BytesPerMebibyte = 1 << 20;

    public DownloadReports()
    {
        AddDownloadReport("download_start", isStart: true);
        AddDownloadReport("download_end", isStart: false);
    }

    private void AddDownloadReport(string reportName, bool isStart) =>
        AddReport<ContentDownloadStartedOrEnded>(reportName)
            .SendOnlyIf(e => e.IsStart == isStart)
            .SendWhenServiceIsReady()
            .AddPlayerLevelsAndCurrencies()
            .AddRealNumber("size", e => e.SizeInBytes / BytesPerMebibyte)
            .AddWholeNumber("duration", e => e.DurationMs)
            .AddText("trigger", e => e.Reason)
            .AddText("download_name", e => string.Join(',', e.PackLabels))
            .AddBoolAsZeroOrOne("is_success", e => e.IsSuccess);
}
