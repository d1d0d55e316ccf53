/*
 * Detects values of the player's save that changed but were not saved in time. OnFrameCompleted
 * calls FindUnsavedChanges, which takes the data at a new save as the baseline and compares later
 * states with it. The found names collect until WriteUnsavedChanges writes and clears them.
 */
using Newtonsoft.Json.Linq;

namespace Tests.DiariesTests;

// Records changes that a crash would lose, because no code requests to save them.
internal sealed partial class SnapshotRecorder
{
    private const double MaxSecondsUntilChangeIsSaved = 1;

    private readonly HashSet<string> _unsavedFieldNames = [];
    private string? _lastSaveTimestamp;
    private double _lastSaveCheckTime;
    private (PlayerSave Player, string Text)? _lastSave;
    /// <summary>
    /// The state at the previous check if it differed from the last save, otherwise null.
    /// </summary>
    private JToken? _dataWithUnsavedChanges;

    /// <summary>Finds changed values that are still unsaved a second later.</summary>
    private void FindUnsavedChanges()
    {
        // Waits for a second to pass, unless the clock was reset or a new save appeared.
        if (
            Time.RealSeconds >= _lastSaveCheckTime
            && Time.RealSeconds < _lastSaveCheckTime + MaxSecondsUntilChangeIsSaved
            && GameRoot.Instance?.PlayerSave?.LastSaveTimestamp == _lastSaveTimestamp
        )
            return;
        _lastSaveCheckTime = Time.RealSeconds;
        if (GameRoot.Instance?.PlayerSave is not { IsInitialized: true } player)
        {
            (_lastSave, _dataWithUnsavedChanges) = (null, null);
            return;
        }
        var text = JsonUtils.SerializeWithRetries(player);
        // Another player or timestamp means a new baseline, so pending changes are dropped.
        if (_lastSave?.Player != player || player.LastSaveTimestamp != _lastSaveTimestamp)
        {
            (_lastSave, _lastSaveTimestamp, _dataWithUnsavedChanges) = ((player, text), player.LastSaveTimestamp, null);
            return;
        }
        if (text == _lastSave.Value.Text)
        {
            _dataWithUnsavedChanges = null;
            return;
        }
        var now = JToken.Parse(text);
        // One differing check is not enough: the change must have been pending at the previous
        // check too. List indexes are removed, so entries of one list share a name.
        if (_dataWithUnsavedChanges != null)
            _unsavedFieldNames.UnionWith(
                SaveAudit
                    .FindUnsavedValues(_dataWithUnsavedChanges, now, JToken.Parse(_lastSave.Value.Text))
                    .Select(member => SaveDiff.ListIndexRegex().Replace(member.Path, ""))
            );
        _dataWithUnsavedChanges = now;
    }

    private void WriteUnsavedChanges()
    {
        foreach (var member in _unsavedFieldNames.Order(StringComparer.Ordinal))
            _snapshotText.WriteLine($"  unsaved {member}");
        _unsavedFieldNames.Clear();
    }
}
