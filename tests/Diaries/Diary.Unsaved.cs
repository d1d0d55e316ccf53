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
            Time.RealNow >= _lastAudit
            && Time.RealNow < _lastAudit + UnsavedSeconds
            && MasterController.Instance?.BoardEntity?.LastSaveTimestamp == _saveTime
        )
            return;
        _lastAudit = Time.RealNow;
        if (MasterController.Instance?.BoardEntity is not { IsInitialized: true } player)
        {
            (_stored, _waiting) = (null, null);
            return;
        }
        var text = JsonUtils.ForceSerializeToJson(player);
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
            CompareSaved(JToken.Parse(_stored.Value.Text), _waiting, now);
        _waiting = now;
    }

    private void CompareSaved(JToken saved, JToken then, JToken now)
    {
        if (JToken.DeepEquals(saved, then))
            return;
        if ((saved, then, now) is (JObject a, JObject b, JObject c))
            foreach (var member in b.Properties())
                CompareSaved(a[member.Name] ?? JValue.CreateNull(), member.Value, c[member.Name] ?? JValue.CreateNull());
        else if ((saved, then, now) is (JArray d, JArray e, JArray f) && d.Count == e.Count && e.Count == f.Count)
            for (var i = 0; i < e.Count; i++)
                CompareSaved(d[i], e[i], f[i]);
        else if (JToken.DeepEquals(then, now))
            _unsaved.Add(Place().Replace(then.Path, ""));
    }

    private void WriteUnsaved()
    {
        foreach (var member in _unsaved.Order(StringComparer.Ordinal))
            _text.WriteLine($"  unsaved {member}");
        _unsaved.Clear();
    }

    [System.Text.RegularExpressions.GeneratedRegex(@"\[[^\]]*\]")]
    private static partial System.Text.RegularExpressions.Regex Place();
}
