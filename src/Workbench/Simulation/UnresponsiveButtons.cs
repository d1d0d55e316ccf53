namespace Workbench;

/// <summary>Taps on buttons that got no answer, although the button stayed where it was.</summary>
internal sealed class UnresponsiveButtons(HeadlessGame game)
{
    private const double Patience = 2,
        ReactionSeconds = 0.5;

    /// <summary>What opens or slides still moves further than that.</summary>
    private const float Still = 30;

    private readonly List<(Button Button, double Time, Vector2 Spot, string Place)> _taps = [];
    private readonly Dictionary<string, int> _deaf = [];
    private (string Popup, double Time) _seen = ("", 0);

    public string Report() =>
        string.Concat(
            _deaf.OrderByDescending(place => place.Value).Select(place => $"{place.Value, 6} taps without an answer: {place.Key}\n")
        );

    public void Tap(Node node)
    {
        var spot = SpotOf(node);
        if (node.Get<Button>() is { } button && CanAimAt(node))
        {
            var state =
                !button.Interactable ? ", switched off"
                : Pointer.Blocked ? ", while the input was held"
                : "";
            _taps.Add((button, Time.RealNow, spot, $"{game.ScreenName}, {game.PopupName}, {node.Parent?.Name}/{node.Name}{state}"));
        }
        game.Tap(spot);
    }

    public void Look()
    {
        // Each start of the game forgets who listens, and it also starts anew by itself, as after a change of the language.
        Button.AnyClicked -= Hear;
        Button.AnyClicked += Hear;
        if (game.PopupName != _seen.Popup)
            _seen = (game.PopupName, Time.RealNow);
        foreach (var tap in _taps.FindAll(tap => Time.RealNow > tap.Time + Patience || !IsWithinReach(tap.Button, tap.Spot)))
        {
            _taps.Remove(tap);
            // What is off for good does not invite a tap.
            if (tap.Button.Interactable && IsWithinReach(tap.Button, tap.Spot))
                _deaf[tap.Place] = _deaf.GetValueOrDefault(tap.Place) + 1;
        }
    }

    private void Hear(Button clicked) => _taps.RemoveAll(tap => tap.Button == clicked);

    /// <summary>Not at what she has not seen yet, and a tap on a list that glides only stops it.</summary>
    private bool CanAimAt(Node node) =>
        Time.RealNow - _seen.Time > ReactionSeconds && (node.GetInParents<ScrollView>()?.Velocity ?? Vector2.Zero) == Vector2.Zero;

    private static bool IsWithinReach(Button button, Vector2 spot) =>
        button.IsAlive() && Vector2.Distance(SpotOf(button.Node), spot) < Still && Pointer.HitTest(spot)?.IsWithin(button.Node) == true;

    private static Vector2 SpotOf(Node node) => Camera.ToScreen(node.WorldRect.Center);
}
