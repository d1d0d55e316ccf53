namespace RibbonRoom;

/// <summary>The opening scene: the heroine opens the shop for the first time. Whoever has seen the joke coming may go in after two seconds.</summary>
public sealed class CinematicView : Component
{
    public const float Seconds = 7.6f,
        SkipSeconds = 2;

    private const float FadeSeconds = 0.3f;

    public Group Whole = null!;
    public Node Stage = null!,
        VideoSkipButton = null!;

    private float _age;

    public bool IsCompleted { get; private set; }

    /// <summary>Plays to its end, or until the player has had enough. The empty stage is left to the caller, to fade away from.</summary>
    public static async Task<Node> Play(Node parent)
    {
        var view = Views.Create<CinematicView>("OpeningClip", parent);
        LogChoice(isPlayed: true);
        view.Whole.Alpha = 0;
        _ = view.Whole.Fade(1, FadeSeconds);
        await Async.Until(() => view.IsCompleted, view.Life);
        ScreenInput.BeginScreenChange();
        view.Stage.SetActive(false);
        view.VideoSkipButton.SetActive(false);
        return view.Node;
    }

    public static void LogChoice(bool isPlayed) => LogManager.LogToAll($"CinematicView TryPlayCinematicVideo enableVideo: {isPlayed}");

    public void OnSkipClick() => IsCompleted = true;

    protected override void Update()
    {
        var couldSkip = _age >= SkipSeconds;
        _age += Time.Delta;
        if (!couldSkip && _age >= SkipSeconds)
        {
            ScreenInput.EndScreenChange();
            VideoSkipButton.SetActive(true);
        }
        if (_age >= Seconds || (couldSkip && Keyboard.WentDown(Key.Escape)))
            IsCompleted = true;
    }
}
