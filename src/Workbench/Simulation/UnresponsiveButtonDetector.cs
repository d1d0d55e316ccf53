namespace Workbench;

/// <summary>Records buttons that did not react to a tap although they were not moving.</summary>
internal sealed class UnresponsiveButtonDetector(HeadlessGame game)
{
    private const double ResponseTimeoutSeconds = 2,
        MinSecondsSincePopupOpened = 0.5;

    /// <summary>A button that moves further than this is still part of an animation.</summary>
    private const float MaxButtonMovement = 30;

    private readonly List<(Button Button, double Time, Vector2 Spot, string Place)> _pendingTaps = [];
    private readonly Dictionary<string, int> _ignoredTapCountsByButton = [];
    private (string Popup, double Time) _currentPopup = ("", 0);

    public string CreateReport() =>
        string.Concat(
            _ignoredTapCountsByButton
                .OrderByDescending(place => place.Value)
                .Select(place => $"{place.Value, 6} taps without an answer: {place.Key}\n")
        );

    public void TapAndExpectResponse(Node node)
    {
        var spot = GetScreenPosition(node);
        var button = node.GetComponent<Button>();
        if (button != null && ShouldRespondToTap(node))
            _pendingTaps.Add((button, Time.RealSeconds, spot, DescribeButton(button)));
        game.Tap(spot);
    }

    private string DescribeButton(Button button)
    {
        var state =
            !button.Interactable ? ", switched off"
            : Pointer.IsBlocked ? ", while the input was held"
            : "";
        return $"{game.ScreenName}, {game.PopupName}, {button.Node.Parent?.Name}/{button.Node.Name}{state}";
    }

    public void OnFrame()
    {
        SubscribeToButtonsAfterRestart();
        if (game.PopupName != _currentPopup.Popup)
            _currentPopup = (game.PopupName, Time.RealSeconds);
        foreach (var tap in _pendingTaps.ToList())
        {
            var hasReacted = !CanPointerStillReach(tap.Button, tap.Spot);
            var hasTimedOut = Time.RealSeconds > tap.Time + ResponseTimeoutSeconds;
            if (!hasReacted && !hasTimedOut)
                continue;
            _pendingTaps.Remove(tap);
            // A disabled button doesn't have to react.
            var wasIgnored = !hasReacted && tap.Button.Interactable;
            if (wasIgnored)
                _ignoredTapCountsByButton[tap.Place] = _ignoredTapCountsByButton.GetValueOrDefault(tap.Place) + 1;
        }
    }

    // Called in each frame, because every start of the game clears the event.
    private void SubscribeToButtonsAfterRestart()
    {
        Button.AnyButtonClicked -= OnButtonClicked;
        Button.AnyButtonClicked += OnButtonClicked;
    }

    private void OnButtonClicked(Button clicked) => _pendingTaps.RemoveAll(tap => tap.Button == clicked);

    /// <summary>
    /// Returns false for popups that have just opened and for lists that are still scrolling, because a tap only stops the scrolling.
    /// </summary>
    private bool ShouldRespondToTap(Node node) =>
        Time.RealSeconds - _currentPopup.Time > MinSecondsSincePopupOpened
        && (node.GetComponentInParents<ScrollView>()?.Velocity ?? Vector2.Zero) == Vector2.Zero;

    private static bool CanPointerStillReach(Button button, Vector2 spot) =>
        button.IsAlive()
        && Vector2.Distance(GetScreenPosition(button.Node), spot) < MaxButtonMovement
        && Pointer.HitTest(spot)?.IsSelfOrDescendantOf(button.Node) == true;

    private static Vector2 GetScreenPosition(Node node) => Camera.WorldToScreen(node.WorldRect.Center);
}
