namespace RibbonRoom;

/// <summary>The game's own clip: a short act on the salon's little stage. It needs no connection and never holds anyone for long.</summary>
public sealed class AdClip : Component
{
    /// <summary>Who has watched so long has earned the prize, and may leave.</summary>
    public const float SecondsUntilReward = 3;

    /// <summary>Then the curtain falls by itself.</summary>
    public const float DurationSeconds = 5;

    private const float FadeSeconds = 0.2f;

    public const int SceneCount = 12,
        TextsPerScene = 2;

    public Node SceneParent = null!,
        WaitingIndicator = null!,
        InterstitialHeading = null!;
    public Label SceneText = null!,
        DebugReasonText = null!;
    public Picture ProgressRing = null!;
    public Button SkipButton = null!;

    private Action? _onRewardEarned,
        _onClosed;
    private float _elapsedSeconds;

    private Group ClipGroup => Node.GetOrAddComponent<Group>();

    private bool IsRewardEarned => _elapsedSeconds >= SecondsUntilReward;

    /// <param name="request">What is to be shown, and where it was asked for.</param>
    /// <param name="onRewardEarned">Told as soon as the player has watched long enough.</param>
    /// <param name="onClosed">Told at the end, also when the clip's scene goes away under it.</param>
    public static void PlayClip(AdRequest request, Action onRewardEarned, Action onClosed)
    {
        var clip = Views.Create<AdClip>(nameof(AdClip), parent: null);
        clip._onRewardEarned = onRewardEarned;
        clip._onClosed = onClosed;
        clip.InterstitialHeading.SetActive(request.Kind == AdKind.Interstitial);
        clip.DebugReasonText.Text = App.IsDeveloper ? request.Reason : "";
        clip.ClipGroup.Alpha = 0;
        clip.ClipGroup.Fade(1, FadeSeconds);
        var clipHistory = CurrentGame.Player?.User.RewardedAdEntity;
        int clipNumber = clipHistory?.ClipsSeen ?? 0;
        clipHistory?.ClipsSeen = clipNumber + 1;
        clip.ShowScene(clipNumber);
    }

    public void SkipIfRewardEarned()
    {
        if (IsRewardEarned)
            Close();
    }

    protected override void Update()
    {
        var wasEarned = IsRewardEarned;
        _elapsedSeconds += Time.DeltaSeconds;
        ProgressRing.Fill = Math.Min(1, _elapsedSeconds / SecondsUntilReward);
        if (!IsRewardEarned)
            return;
        if (!wasEarned)
        {
            WaitingIndicator.SetActive(false);
            SkipButton.Node.SetActive(true);
            _onRewardEarned?.Invoke();
        }
        if (_elapsedSeconds >= DurationSeconds)
            Close();
    }

    /// <summary>Late, or the same key would also close the popup under the clip.</summary>
    protected override void LateUpdate()
    {
        if (Keyboard.WasPressed(Key.Escape))
            SkipIfRewardEarned();
    }

    /// <summary>Also when its scene goes away under it, or no other clip could ever start.</summary>
    protected override void OnDestroy() => Close();

    /// <summary>All scenes come with their first line before any comes with its second.</summary>
    private void ShowScene(int clipNumber)
    {
        var scene = clipNumber % SceneCount + 1;
        var line = clipNumber / SceneCount % TextsPerScene + 1;
        SceneText.Text = Localizer.GetText($"key_clip_{scene}_{line}");
        Views.Create($"ClipScene{scene}", SceneParent);
    }

    private void Close()
    {
        var onClosed = _onClosed;
        if (onClosed is null)
            return;
        _onClosed = null;
        Enabled = false;
        if (!Node.IsDestroyed)
        {
            ClipGroup.BlocksPointer = false;
            ClipGroup.Fade(0, FadeSeconds).OnComplete(Node.Destroy);
        }
        onClosed();
    }
}
