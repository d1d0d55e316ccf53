/*
 * Cheats that remove, measure and download content packs by label. The measuring and downloading
 * ones run in the background and check the host connection before they read sizes, so their
 * results appear in the log and not at the call. Only the download test keeps state: its task,
 * which prevents two tests from overlapping.
 */
namespace RibbonRoom;

internal static class DownloadCheats
{
    /// <summary>
    /// Starts as a completed task, so that the first test of a game is not refused as already
    /// running.
    /// </summary>
    private static readonly PerGame<Task> DownloadTestTask = new(static () => Task.CompletedTask);

    [Cheat("Deletes the downloaded files of a label, or of all labels that start with this text")]
    public static void ClearContent(string label)
    {
        // The matches are copied to a list first, so packs are not removed while their labels are
        // being enumerated. This is a prefix match: "feature_1" also removes "feature_10".
        foreach (var each in ContentPacks.PackLabels.Where(each => each.StartsWith(label, StringComparison.Ordinal)).ToList())
            ContentPacks.RemovePack(each);
    }

    [Cheat("Logs all labels, and how much of each is not downloaded yet")]
    public static void LogLabels()
    {
        if (!ContentPacks.HasDownloadHost)
            throw new CheatRefusedException("No host offers content: AddressableCdnHost is empty");
        // The labels are passed as a function, so they are read after the connection check, which
        // can update the catalog.
        LogDownloadSizes(() => ContentPacks.PackLabels.Order()).FireAndForget();
    }

    [Cheat("Logs how much of a label is not downloaded yet")]
    public static void LogSize(string label) => LogDownloadSizes(() => [label]).FireAndForget();

    // Checks the connection first, because the game does not connect to the host at a new player's first start.
    private static async Task LogDownloadSizes(Func<IEnumerable<string>> getContentLabels)
    {
        // The result is ignored: without a connection, the sizes are still logged from what is
        // known locally.
        await CurrentGame.ContentDownloader.CheckContentHostConnection();
        foreach (var label in getContentLabels().ToList())
            LogDownloadSize(label);
    }

    private static void LogDownloadSize(string contentPackLabel)
    {
        // "Failed" in the log means that the label is unknown, not that a download failed. The
        // division drops the remainder, so 999 missing bytes are shown as 0 Kb.
        var isKnown = ContentPacks.PackLabels.Contains(contentPackLabel);
        LogManager.LogAlways(
            $"Addressable DP CheckAddressableSize {(isKnown ? "Succeeded" : "Failed")} {contentPackLabel} size: {ContentPacks.GetMissingByteCount(contentPackLabel) / 1000} Kb"
        );
    }

    [Cheat("Downloads the labels of the remote configuration one by one, and logs each result")]
    public static void TestDownloads()
    {
        // A failed test also counts as completed, so it does not block the next one.
        if (!DownloadTestTask.Value.IsCompleted)
            throw new CheatRefusedException("Addressable Test download already in progress!");
        DownloadTestTask.Value = TestDownloads(RemoteFeatures.ContentForDownloadTests.Value.ContentLabels);
        DownloadTestTask.Value.FireAndForget();
    }

    private static async Task TestDownloads(List<string> contentLabels)
    {
        // Each label raises exactly one counter. With five labels, of which two download, one is
        // present, one is unknown and one fails, the summary shows 2/5, 1/5 and 2/5.
        var (downloadedCount, alreadyPresentCount, failedCount) = (0, 0, 0);
        await CurrentGame.ContentDownloader.CheckContentHostConnection();
        foreach (var label in contentLabels)
        {
            LogManager.Log($"Addressable Test '{label}' download started...");
            var size = ContentPacks.GetMissingByteCount(label);
            LogManager.Log($"Addressable Test Download Size: {GeneralUtils.BytesToMegabytes(size):F2} MB");
            // Tested before the size, so an unknown label counts as an error even if no bytes are
            // reported missing.
            if (!ContentPacks.PackLabels.Contains(label))
            {
                LogManager.LogWarning($"Addressable Test error: there is no '{label}'");
                failedCount++;
            }
            else if (size == 0)
            {
                LogManager.Log($"Addressable Test '{label}' is already downloaded");
                alreadyPresentCount++;
            }
            else
            {
                // Calls the packs directly, so ContentDownloader raises no analytics events for it
                // and completes no feature's request.
                var isSuccess = await ContentPacks.Download([label]);
                LogManager.Log($"Addressable Test '{label}' download with {(isSuccess ? "Succeeded" : "Failed")}");
                if (isSuccess)
                    downloadedCount++;
                else
                    failedCount++;
            }
        }
        LogManager.Log("Addressable Test completed!");
        LogManager.Log(
            $"Addressable Test Summary:\nDownload Count: {downloadedCount}/{contentLabels.Count}\nAlready Downloaded Count: {alreadyPresentCount}/{contentLabels.Count}\n"
                + $"Error Count: {failedCount}/{contentLabels.Count}"
        );
    }
}
