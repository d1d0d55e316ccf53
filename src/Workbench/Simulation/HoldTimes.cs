/*
 * Keeps the longest duration for each input hold, and one for the whole time without free input.
 * Watch has to be called again and again, as it measures from the last call that found the input
 * free. Report then lists the records, longest first.
 */
namespace Workbench;

/// <summary>How long each hold of the input kept the player waiting at most, and where that was.</summary>
internal sealed class HoldTimes(HeadlessGame game)
{
    private const string Altogether = "altogether";

    private readonly Dictionary<string, (double Seconds, string Place)> _longest = [];
    private double _lastFree;

    public void Watch()
    {
        // A restart begins at 0.
        if (Pointer.Blocked && MasterController.Instance is { IsMainSceneStarted: true } && Time.RealNow >= _lastFree)
            Note(Altogether, Time.RealNow - _lastFree);
        else
            _lastFree = Time.RealNow;
        foreach (var hold in InputBlockMonitor.Instance?.Holds ?? [])
            if (!hold.LetsPlay)
                Note($"{hold.Owner} {hold.Caller}".Trim(), hold.Seconds);
    }

    public string Report() =>
        "the input was held for at most\n"
        + string.Concat(
            _longest
                .OrderByDescending(hold => hold.Value.Seconds)
                .Select(hold => $"{hold.Value.Seconds, 6:F1} s {hold.Key} ({hold.Value.Place})\n")
        );

    private void Note(string name, double seconds)
    {
        // A new name starts from the default of 0 seconds, so its first positive duration is
        // recorded. An equal duration keeps the earlier place.
        if (seconds > _longest.GetValueOrDefault(name).Seconds)
            _longest[name] = (seconds, $"{game.ScreenName}, {(Lessons.AreWaiting ? "lesson" : game.PopupName)}");
    }
}
