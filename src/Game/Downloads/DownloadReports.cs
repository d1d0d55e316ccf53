using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>Content that arrives after the release.</summary>
internal sealed class DownloadReports : ReportTable
{
    private const double BytesPerMebibyte = 1 << 20;

    public DownloadReports()
    {
        Download("download_start", isStart: true);
        Download("download_end", isStart: false);
    }

    private void Download(string name, bool isStart) =>
        Row<ContentDownloadEvent>(name)
            .If(e => e.IsStart == isStart)
            .Waits()
            .Common()
            .Real("size", e => e.Size / BytesPerMebibyte)
            .Whole("duration", e => e.Duration)
            .Text("trigger", e => e.Trigger)
            .Text("download_name", e => string.Join(',', e.Labels))
            .Flag("is_success", e => e.IsSuccess);
}
