using Newtonsoft.Json.Linq;

namespace Tests.DiariesTests;

// What changes and would be lost in a crash, because nobody asks to save it.
internal sealed partial class Diary
{
    private const double UnsavedSeconds = 1;

    private readonly HashSet<string> _unsaved = [];
    private string? _saveTime;
    private double _lastAudit;
    private (BoardEntity Player, string Text)? _stored;
    private JToken? _waiting;

    /// <summary>A save is known by its time. What has changed since and is still the same a second later should have had one.</summary>
    private void AuditSaves()
    {
        if (
            Time.RealSeconds >= _lastAudit
            && Time.RealSeconds < _lastAudit + UnsavedSeconds
            && MasterController.Instance?.BoardEntity?.LastSaveTimestamp == _saveTime
        )
            return;
        _lastAudit = Time.RealSeconds;
        if (MasterController.Instance?.BoardEntity is not { IsInitialized: true } player)
        {
            (_stored, _waiting) = (null, null);
            return;
        }
        var text = JsonUtils.SerializeWithRetries(player);
        if (_stored?.Player != player || player.LastSaveTimestamp != _saveTime)
        {
            (_stored, _saveTime, _waiting) = ((player, text), player.LastSaveTimestamp, null);
            return;
        }
        if (text == _stored.Value.Text)
        {
            _waiting = null;
            return;
        }
        var now = JToken.Parse(text);
        if (_waiting != null)
            _unsaved.UnionWith(
                SaveAudit
                    .FindUnsavedMembers(_waiting, now, JToken.Parse(_stored.Value.Text))
                    .Select(member => SaveDiff.ListIndexRegex().Replace(member.Path, ""))
            );
        _waiting = now;
    }

    private void WriteUnsaved()
    {
        foreach (var member in _unsaved.Order(StringComparer.Ordinal))
            _text.WriteLine($"  unsaved {member}");
        _unsaved.Clear();
    }
}
