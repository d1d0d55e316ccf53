namespace VevazAzovaz.Sdk;

/// <summary>What developers see in place of a rewarded ad. It covers the game, and pays only when watched to its end.</summary>
public sealed class MockClip : Component
{
    public const float Seconds = 4;

    public Label SecondsLeft = null!;
    public Label Placement = null!;
    public Node Progress = null!;

    private Action<bool>? _closed;

    /// <param name="closed">Told whether the clip was watched to its end.</param>
    public static void Play(string trigger, Action<bool> closed)
    {
        var clip = Views.Create<MockClip>(nameof(MockClip), null);
        clip._closed = closed;
        clip.Placement.Text = trigger;
        // The shop holds the bubbles by itself.
        if (!PopupManager.IsPopupActive<ShopPopup>())
            clip.Node.Add<BubblePause>();
        Tween.Value(0f, 1f, Seconds, clip.ShowProgress, clip.Node).With(Ease.Linear).OnComplete(() => clip.Close(true));
    }

    public void Skip() => Close(false);

    /// <summary>Also when its scene goes away under it, or no other clip could ever start.</summary>
    protected override void OnDestroy() => Close(false);

    private void ShowProgress(float share)
    {
        Progress.AnchorMax = Progress.AnchorMax.WithX(share);
        SecondsLeft.Text = $"{Math.Max(1, MathF.Ceiling((1 - share) * Seconds))}";
    }

    private void Close(bool isWatched)
    {
        if (_closed is not { } closed)
            return;
        _closed = null;
        Node.Destroy();
        closed(isWatched);
    }
}
