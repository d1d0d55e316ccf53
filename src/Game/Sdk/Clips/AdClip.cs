namespace RibbonRoom;

/// <summary>A clip that the game shows instead of an ad: a short scene on a small stage. It needs no internet connection.</summary>
public sealed class AdClip : Component
{
    /// <summary>The time after which the player has earned the reward and can close the clip.</summary>
    public const float SecondsUntilReward = 3;

    /// <summary>The time after which the clip closes automatically.</summary>
    public const float DurationSeconds = 5;

    private const float FadeSeconds = 0.2f;

    public const int SceneCount = 12,
        TextsPerScene = 2;

    public Node SceneParent = null!,
        RewardCountdownIndicator = null!,
        InterstitialHeading = null!;
    public Label CaptionText = null!,
        AdReasonText = null!;
    public Picture ProgressRing = null!;
    public Button SkipButton = null!;

    private Action? _onRewardEarned,
        _onClosed;
    private float _elapsedSeconds;

    private Group FadeGroup => Node.GetOrAddComponent<Group>();

    private bool IsRewardEarned => _elapsedSeconds >= SecondsUntilReward;

    /// <param name="request">The requested ad.</param>
    /// <param name="onRewardEarned">Called once the player has watched long enough for the reward.</param>
    /// <param name="onClosed">Called when the clip ends, also if its scene is closed.</param>
    public static void PlayClip(AdRequest request, Action onRewardEarned, Action onClosed)
    {
        var clip = ViewFactory.Create<AdClip>(nameof(AdClip), parent: null);
        clip._onRewardEarned = onRewardEarned;
        clip._onClosed = onClosed;
        clip.InterstitialHeading.SetActive(request.Kind == AdKind.Interstitial);
        clip.AdReasonText.Text = App.IsDeveloperMode ? request.Reason : "";
        clip.FadeGroup.Alpha = 0;
        clip.FadeGroup.Fade(1, FadeSeconds);
        clip.ShowScene(TakeNextSceneNumber());
    }

    private static int TakeNextSceneNumber()
    {
        var clipHistory = CurrentGame.Player?.User.RewardedAdEntity;
        int clipNumber = clipHistory?.ClipsSeen ?? 0;
        clipHistory?.ClipsSeen = clipNumber + 1;
        return clipNumber;
    }

    public void SkipIfRewardEarned()
    {
        if (IsRewardEarned)
            Close();
    }

    protected override void Update()
    {
        var previousSeconds = _elapsedSeconds;
        _elapsedSeconds += Time.DeltaSeconds;
        ProgressRing.Fill = Math.Min(1, _elapsedSeconds / SecondsUntilReward);
        var isRewardEarnedNow = previousSeconds < SecondsUntilReward && _elapsedSeconds >= SecondsUntilReward;
        if (isRewardEarnedNow)
        {
            RewardCountdownIndicator.SetActive(false);
            SkipButton.Node.SetActive(true);
            _onRewardEarned?.Invoke();
        }
        if (_elapsedSeconds >= DurationSeconds)
            Close();
    }

    /// <summary>Handles the Escape key late in the frame. Otherwise the same key press would also close the popup below the clip.</summary>
    protected override void LateUpdate()
    {
        if (Keyboard.WasPressed(Key.Escape))
            SkipIfRewardEarned();
    }

    /// <summary>Also ends the ad if the clip is destroyed together with its scene. Otherwise no other ad could start.</summary>
    protected override void OnDestroy() => Close();

    /// <summary>
    /// Shows one scene with one of its texts. The first numbers stand for all scenes with their first text, the next ones for all scenes
    /// with their second text.
    /// </summary>
    private void ShowScene(int sceneNumber)
    {
        var scene = sceneNumber % SceneCount + 1;
        var line = sceneNumber / SceneCount % TextsPerScene + 1;
        CaptionText.Text = Localizer.GetText($"key_clip_{scene}_{line}");
        ViewFactory.Create($"ClipScene{scene}", SceneParent);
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
            FadeGroup.BlocksPointer = false;
            FadeGroup.Fade(0, FadeSeconds).OnComplete(Node.Destroy);
        }
        onClosed();
    }
}
