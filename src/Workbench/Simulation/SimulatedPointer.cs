namespace Workbench;

/// <summary>Touches the screen for a simulated player, at the pace of a relaxed or a hasty person.</summary>
public sealed class SimulatedPointer(HeadlessGame game, PlayerLevelLog levelLog, bool isHasty)
{
    public const float SecondsToFindMergePair = 1.6f,
        SecondsToDecide = 1.5f,
        SecondsBetweenTaps = 0.5f,
        SecondsToReadScreen = 2;
    public const int MaxLoggedTouches = 12;

    private const float SecondsToDrag = 0.7f,
        MaxFrameSeconds = 0.25f,
        MinButtonDistanceFromScreenEdge = 90,
        MaxSwipeDistance = 600;

    private const int HastyPaceFactor = 20,
        MaxHastyTaps = 20;

    private readonly Queue<string> _recentTouches = [];

    /// <summary>True if the player can act. A hasty player also acts while the game blocks only automatic actions.</summary>
    public bool AcceptsInput => isHasty ? game.AcceptsPointer : game.AcceptsInput;

    /// <summary>True while the player waits for the game. A hasty player also tries to act while the tutorial ignores taps.</summary>
    public bool MustWaitForGame => !AcceptsInput || (Tutorials.IsInputBlocked && !isHasty);

    public bool CanPlayOnBoard => AcceptsInput && game.PopupName == "none" && game.ScreenName == "board";

    /// <summary>Taps the button, or scrolls the task strip towards it if it is not visible yet.</summary>
    public void TapOrScrollToButton(Node button, float secondsToWaitAfterwards)
    {
        Wait(SecondsToDecide);
        if (!CanPlayOnBoard || !button.IsAlive())
            return;
        var position = GetScreenPosition(button);
        var isVisible = position.X is > MinButtonDistanceFromScreenEdge and < Screen.Width - MinButtonDistanceFromScreenEdge;
        if (isVisible)
            Tap(position, secondsToWaitAfterwards);
        else
            ScrollToTaskStripButton(button, position);
    }

    private void ScrollToTaskStripButton(Node button, Vector2 position)
    {
        var middle = position with { X = Screen.Width / 2 };
        var distanceToMiddle = middle.X - position.X;
        var swipe = new Vector2(Math.Clamp(distanceToMiddle, -MaxSwipeDistance, MaxSwipeDistance), 0);
        var swipeStart = middle - swipe / 2;
        var swipeEnd = middle + swipe / 2;
        LogTouch(DescribeSwipe(button, position, swipeStart));
        game.PressPointer(swipeStart);
        game.MovePointerTo(swipeEnd);
        Wait(0.2f);
        game.ReleasePointer();
        // If the strip did not move, another element in front of it may be waiting for a tap.
        var hasStripMoved = !button.IsAlive() || GetScreenPosition(button).X != position.X;
        if (!hasStripMoved)
            Tap(swipeStart);
    }

    private string DescribeSwipe(Node button, Vector2 buttonPosition, Vector2 swipeStart) =>
        $"swipe to {button.Parent?.Name}/{button.Name} at {buttonPosition.X:0} from {Pointer.HitTest(swipeStart)?.Name}, "
        + $"strip {(CurrentGame.TaskStrip!.Scrolling.IsEnabled ? "free" : "held")}, lesson {Tutorials.ActiveStepId}";

    public static Vector2 GetScreenPosition(Node node) => Camera.WorldToScreen(node.WorldRect.Center);

    public Vector2 GetItemPosition(ItemController item) => game.GetCellScreenPosition(item.Entity.BoardIndex.x, item.Entity.BoardIndex.y);

    private void LogTouch(Vector2 position)
    {
        var hit = Pointer.HitTest(position);
        LogTouch($"{game.ScreenName} {game.PopupName} {hit?.GetComponentInParents<ItemController>()?.Entity.ToString() ?? hit?.Name}");
    }

    private void LogTouch(string touch)
    {
        _recentTouches.Enqueue(touch);
        if (_recentTouches.Count > MaxLoggedTouches)
            _recentTouches.Dequeue();
    }

    /// <returns>The seconds that the player has waited.</returns>
    public float Wait(float seconds)
    {
        if (isHasty)
            seconds /= HastyPaceFactor;
        var frameCount = MathF.Ceiling(seconds / MaxFrameSeconds);
        game.RunFrames((int)frameCount, seconds / frameCount);
        return seconds;
    }

    public void WaitUntilGameAcceptsInput(float timeoutSeconds)
    {
        var endTime = game.PlayedSeconds + timeoutSeconds;
        while (!AcceptsInput && game.PlayedSeconds < endTime)
            Wait(SecondsBetweenTaps);
    }

    /// <returns>False if a button ignored the tap, for example because its popup is still opening.</returns>
    public bool Tap(Vector2 position, float secondsToWaitAfterwards = SecondsBetweenTaps)
    {
        LogTouch(position);
        var hasReacted = game.TapAndCheckForReaction(position);
        levelLog.CurrentEntry.TapCount++;
        Wait(secondsToWaitAfterwards);
        return hasReacted;
    }

    /// <summary>Taps the first of these buttons that the pointer can reach. A hasty player taps again until a button reacts.</summary>
    public bool TapIfVisible(params string[] paths)
    {
        for (var attempt = 0; attempt < (isHasty ? MaxHastyTaps : 1); attempt++)
        {
            // While the pointer is blocked, the game stores a tap and performs it later, in addition to the next one.
            if (isHasty)
                WaitUntilGameAcceptsInput(SecondsToReadScreen);
            var button = paths
                .Select(HeadlessEngine.FindVisibleNode)
                .FirstOrDefault(node => node != null && HeadlessEngine.CanPointerReach(node));
            if (button == null)
                Wait(SecondsBetweenTaps);
            else if (Tap(GetScreenPosition(button)) || !isHasty)
                return true;
        }
        return false;
    }

    public void Drag(Vector2 from, Vector2 to)
    {
        LogTouch(from);
        game.Drag(from, to, 0.05f);
        levelLog.CurrentEntry.DragCount++;
        Wait(SecondsToDrag);
    }

    public string DescribeRecentTouches() => string.Join(", ", _recentTouches);
}
