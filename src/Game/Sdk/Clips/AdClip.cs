namespace RibbonRoom;

/// <summary>The game's own clip: a short act on the salon's little stage. It needs no connection and never holds anyone for long.</summary>
public sealed class AdClip : Component
{
    /// <summary>Who has watched so long has earned the prize, and may leave.</summary>
    public const float EarnSeconds = 3;

    /// <summary>Then the curtain falls by itself.</summary>
    public const float Seconds = 5;

    private const float FadeSeconds = 0.2f;

    public const int Scenes = 12,
        LinesOfScene = 2;

    public Node Scene = null!,
        Waiting = null!,
        Heading = null!;
    public Label Line = null!,
        Placement = null!;
    public Picture Ring = null!;
    public Button SkipClip = null!;

    private Action? _earned,
        _closed;
    private float _age;

    private Group Whole => Node.GetOrAdd<Group>();

    private bool IsEarned => _age >= EarnSeconds;

    /// <param name="request">What is to be shown, and where it was asked for.</param>
    /// <param name="earned">Told as soon as the player has watched long enough.</param>
    /// <param name="closed">Told at the end, also when the clip's scene goes away under it.</param>
    public static void Play(AdRequest request, Action earned, Action closed)
    {
        var clip = Views.Create<AdClip>(nameof(AdClip), parent: null);
        (clip._earned, clip._closed) = (earned, closed);
        clip.Heading.SetActive(request.Kind == AdKind.Interstitial);
        clip.Placement.Text = App.IsDeveloper ? request.Trigger : "";
        clip.Whole.Alpha = 0;
        clip.Whole.Fade(1, FadeSeconds);
        clip.Stage(CurrentGame.Player is { } player ? player.User.RewardedAdEntity.ClipsSeen++ : 0);
    }

    public void Leave()
    {
        if (IsEarned)
            Close();
    }

    protected override void Update()
    {
        var wasEarned = IsEarned;
        _age += Time.Delta;
        Ring.Fill = Math.Min(1, _age / EarnSeconds);
        if (!IsEarned)
            return;
        if (!wasEarned)
        {
            Waiting.SetActive(false);
            SkipClip.Node.SetActive(true);
            _earned?.Invoke();
        }
        if (_age >= Seconds)
            Close();
    }

    /// <summary>Late, or the same key would also close the popup under the clip.</summary>
    protected override void LateUpdate()
    {
        if (Keyboard.WentDown(Key.Escape))
            Leave();
    }

    /// <summary>Also when its scene goes away under it, or no other clip could ever start.</summary>
    protected override void OnDestroy() => Close();

    /// <summary>All scenes come with their first line before any comes with its second.</summary>
    private void Stage(int number)
    {
        var scene = number % Scenes + 1;
        var line = number / Scenes % LinesOfScene + 1;
        Line.Text = Localizer.Text($"key_clip_{scene}_{line}");
        Views.Create($"ClipScene{scene}", Scene);
    }

    private void Close()
    {
        if (_closed is not { } closed)
            return;
        (_closed, Enabled) = (null, false);
        if (!Node.IsDestroyed)
        {
            Whole.BlocksPointer = false;
            Whole.Fade(0, FadeSeconds).OnComplete(Node.Destroy);
        }
        closed();
    }
}
