/*
 * Finds buttons that ignore taps. Tap notes each tapped button, the click handler from Listen
 * removes it once the button answers, and Look counts those left waiting too long. Call Listen
 * after each start of the game and Look repeatedly while it runs; the counts for Report survive
 * restarts.
 */
namespace Workbench;

/// <summary>Taps on buttons that got no answer, although the button stayed where it was.</summary>
internal sealed class DeafButtons(PlayedGame game)
{
    private const double Patience = 1.6;

    private readonly List<(Button Button, double Time, string Place)> _taps = [];
    private readonly Dictionary<string, int> _deaf = [];

    public string Report() =>
        string.Concat(
            _deaf.OrderByDescending(place => place.Value).Select(place => $"{place.Value, 6} taps without an answer: {place.Key}\n")
        );

    /// <summary>Each start of the game forgets who listens.</summary>
    public void Listen()
    {
        _taps.Clear();
        Button.AnyClicked += clicked => _taps.RemoveAll(tap => tap.Button == clicked);
    }

    public void Tap(Node node)
    {
        // Of several taps during a hold the last one counts.
        if (Pointer.Blocked)
            _taps.Clear();
        if (node.Get<Button>() is { } button)
        {
            var state =
                !button.Interactable ? ", switched off"
                : Pointer.Blocked ? ", while the input was held"
                : "";
            // Noted before the tap is sent, so that a click raised during the tap finds its entry.
            _taps.Add((button, Time.RealNow, $"{game.ScreenName}, {game.PopupName}, {node.Parent?.Name}/{node.Name}{state}"));
        }
        game.Tap(Camera.ToScreen(node.WorldRect.Center));
    }

    public void Look()
    {
        // A button that has vanished or is covered is dropped without being counted, even before
        // the 1.6 seconds are over.
        foreach (var tap in _taps.FindAll(tap => Time.RealNow > tap.Time + Patience || !IsWithinReach(tap.Button)))
        {
            _taps.Remove(tap);
            if (IsWithinReach(tap.Button))
                _deaf[tap.Place] = _deaf.GetValueOrDefault(tap.Place) + 1;
        }
    }

    private static bool IsWithinReach(Button button) =>
        button.IsAlive() && Pointer.HitTest(Camera.ToScreen(button.Node.WorldRect.Center))?.IsWithin(button.Node) == true;
}
