/*
 * Samples the input blocks on each call of OnFrame and keeps a maximum per block, with the screen
 * and popup at that moment. The total is measured separately, from the last frame in which the
 * input was free, so it also covers several blocks in a row. CreateReport sorts these maxima.
 */
namespace Workbench;

/// <summary>Records the longest time for which each input block kept the player waiting, and on which screen.</summary>
internal sealed class InputBlockLog(HeadlessGame game)
{
    private const string EntryNameOfTotalBlockedTime = "altogether";

    private readonly Dictionary<string, (double Seconds, string Place)> _longestDurationsByInputBlock = [];
    private double _lastUnblockedTime;

    public void OnFrame()
    {
        // The game's clock starts at 0 again after a restart.
        var hasRestarted = Time.RealSeconds < _lastUnblockedTime;
        var isBlocked = Pointer.IsBlocked && GameRoot.Instance is { Progress.IsMainSceneStarted: true };
        // Blocks of 2 s and 3 s without a free frame between them give a total of about 5 s,
        // although neither block lasts that long.
        if (isBlocked && !hasRestarted)
            LogIfLongestBlock(EntryNameOfTotalBlockedTime, Time.RealSeconds - _lastUnblockedTime);
        else
            _lastUnblockedTime = Time.RealSeconds;
        foreach (var block in InputBlockMonitor.Instance?.ActiveBlocks ?? [])
            if (!block.BlocksOnlyAutomaticActions)
                LogIfLongestBlock($"{block.OwnerName} {block.CallerName}".Trim(), block.ElapsedSeconds);
    }

    public string CreateReport() =>
        "the longest times for which the input was blocked:\n"
        + string.Concat(
            _longestDurationsByInputBlock
                .OrderByDescending(block => block.Value.Seconds)
                .Select(block => $"{block.Value.Seconds, 6:F1} s {block.Key} ({block.Value.Place})\n")
        );

    private void LogIfLongestBlock(string name, double seconds)
    {
        // While a block lasts, its entry is overwritten with each longer duration, so the place is
        // that of the last sample.
        if (seconds <= _longestDurationsByInputBlock.GetValueOrDefault(name).Seconds)
            return;
        var popup = Tutorials.IsAnyTutorialActiveOrDue ? "lesson" : game.PopupName;
        _longestDurationsByInputBlock[name] = (seconds, $"{game.ScreenName}, {popup}");
    }
}
