namespace Tests;

/// <summary>Records the sounds, particle bursts, toasts and popups that follow an action, each once and in order.</summary>
internal sealed class GameReactionRecorder
{
    private const int FramesBetweenComponentChecks = 4;

    /// <summary>Toasts appear close to the tapped position, but must also fit on the screen.</summary>
    private static readonly Vector2 s_maxToastDistanceFromPointer = new(450, 300);

    /// <summary>These reactions occur at random moments.</summary>
    private static readonly string[] s_ignoredRandomReactionNames = ["TaskGoReady", "*SpawnerTwinkle", "*PlateTwinkle", "*LandingPuff"];

    private readonly HeadlessGame _game;
    private readonly HashSet<Component> _recordedComponents = new(ReferenceEqualityComparer.Instance);
    private readonly List<string> _reactionNames = [];
    private int _frameCount;

    private GameReactionRecorder(HeadlessGame game) => _game = game;

    public static bool IsRandomParticleBurst(Particles burst) => s_ignoredRandomReactionNames.Contains($"*{burst.Node.Name}");

    /// <summary>Returns the names of all reactions to an action. Particle bursts begin with *, toasts are in quotation marks.</summary>
    /// <param name="game">A game that is idle.</param>
    /// <param name="seconds">How long reactions are recorded after the action.</param>
    public static string PerformActionAndGetReactions(HeadlessGame game, Action action, float seconds = 1.5f)
    {
        var recorder = new GameReactionRecorder(game);
        recorder.RecordNewVisibleReactions();
        recorder._reactionNames.Clear();
        game.GetSoundsSinceLastCall();
        var before = game.FrameCompleted;
        game.FrameCompleted += recorder.OnFrame;
        try
        {
            action();
            game.RunFor(seconds);
            game.RunUntil(() => game.AcceptsInput);
        }
        finally
        {
            game.FrameCompleted = before;
        }
        return string.Join(" ", recorder._reactionNames.Distinct().Except(s_ignoredRandomReactionNames));
    }

    private void OnFrame()
    {
        _reactionNames.AddRange(_game.GetSoundsSinceLastCall());
        if (++_frameCount % FramesBetweenComponentChecks == 0)
            RecordNewVisibleReactions();
    }

    private void RecordNewVisibleReactions()
    {
        foreach (var component in Node.Root.GetComponentsInChildren<Component>(activeOnly: true))
        {
            var reaction = component switch
            {
                BasePopup popup => popup.GetType().Name,
                WarningText toast => $"“{toast.Text.Text}”{(IsNear(toast) ? "" : " afar")}",
                Particles { IsPlaying: true, Loop: false } burst when burst.Node.Parent?.GetComponentInParents<Particles>() == null =>
                    $"*{burst.Node.Name}",
                _ => null,
            };
            if (reaction != null && _recordedComponents.Add(component))
                _reactionNames.Add(reaction);
        }

        static bool IsNear(WarningText toast)
        {
            var distance = Vector2.Abs(Camera.WorldToScreen(toast.Container.WorldPosition) - Pointer.Position);
            return distance.X < s_maxToastDistanceFromPointer.X && distance.Y < s_maxToastDistanceFromPointer.Y;
        }
    }
}
