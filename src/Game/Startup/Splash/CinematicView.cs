namespace RibbonRoom;

/// <summary>The opening scene, in which the main character opens the shop for the first time.</summary>
public sealed class CinematicView : Component
{
    public const float DurationSeconds = 7.6f,
        SecondsUntilSkippable = 2;

    private const float FadeSeconds = 0.3f;

    public Group RootGroup = null!;
    public Node Stage = null!,
        SkipButton = null!;

    private float _elapsedSeconds;

    public bool IsCompleted { get; private set; }

    /// <summary>
    /// Plays the scene until it ends or the player skips it. Returns the scene's node, whose stage is hidden by then. The caller fades out
    /// the node and destroys it.
    /// </summary>
    public static async Task<Node> PlayCinematic(Node parent)
    {
        var view = ViewFactory.Create<CinematicView>("OpeningClip", parent);
        LogCinematicDecision(willPlay: true);
        view.RootGroup.Alpha = 0;
        _ = view.RootGroup.Fade(1, FadeSeconds);
        await Async.WaitUntil(() => view.IsCompleted, view.DestroyToken);
        InputBlocker.BlockInputForScreenChange();
        view.Stage.SetActive(false);
        view.SkipButton.SetActive(false);
        return view.Node;
    }

    public static void LogCinematicDecision(bool willPlay) =>
        LogManager.LogAlways($"CinematicView TryPlayCinematicVideo enableVideo: {willPlay}");

    public void OnSkipClicked() => IsCompleted = true;

    protected override void Update()
    {
        var wasSkippable = _elapsedSeconds >= SecondsUntilSkippable;
        _elapsedSeconds += Time.DeltaSeconds;
        var isSkippable = _elapsedSeconds >= SecondsUntilSkippable;
        if (isSkippable && !wasSkippable)
        {
            InputBlocker.EndInputBlockOfScreenChange();
            SkipButton.SetActive(true);
        }
        var isSkipped = wasSkippable && Keyboard.WasPressed(Key.Escape);
        if (isSkipped || _elapsedSeconds >= DurationSeconds)
            IsCompleted = true;
    }
}
