using Newtonsoft.Json.Linq;

namespace Tests.DiariesTests;

// Records changes that a crash would lose, because nothing saves them.
internal sealed partial class SnapshotRecorder
{
    private const double MaxSecondsUntilSaved = 1;

    private readonly HashSet<string> _unsavedMemberNames = [];
    private string? _saveTime;
    private double _lastSaveCheckTime;
    private (BoardEntity Player, string Text)? _lastSave;
    private JToken? _changedSave;

    /// <summary>Finds values that have changed since the last save and have not been saved a second later.</summary>
    private void FindUnsavedChanges()
    {
        if (
            Time.RealSeconds >= _lastSaveCheckTime
            && Time.RealSeconds < _lastSaveCheckTime + MaxSecondsUntilSaved
            && MasterController.Instance?.BoardEntity?.LastSaveTimestamp == _saveTime
        )
            return;
        _lastSaveCheckTime = Time.RealSeconds;
        if (MasterController.Instance?.BoardEntity is not { IsInitialized: true } player)
        {
            (_lastSave, _changedSave) = (null, null);
            return;
        }
        var text = JsonUtils.SerializeWithRetries(player);
        if (_lastSave?.Player != player || player.LastSaveTimestamp != _saveTime)
        {
            (_lastSave, _saveTime, _changedSave) = ((player, text), player.LastSaveTimestamp, null);
            return;
        }
        if (text == _lastSave.Value.Text)
        {
            _changedSave = null;
            return;
        }
        var now = JToken.Parse(text);
        if (_changedSave != null)
            _unsavedMemberNames.UnionWith(
                SaveAudit
                    .FindUnsavedMembers(_changedSave, now, JToken.Parse(_lastSave.Value.Text))
                    .Select(member => SaveDiff.ListIndexRegex().Replace(member.Path, ""))
            );
        _changedSave = now;
    }

    private void WriteUnsavedChanges()
    {
        foreach (var member in _unsavedMemberNames.Order(StringComparer.Ordinal))
            _snapshotText.WriteLine($"  unsaved {member}");
        _unsavedMemberNames.Clear();
    }
}
