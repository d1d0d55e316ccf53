namespace Tests;

/// <summary>Records how the game reacts to an action: sounds, particle bursts, toasts and popups, each once and in order.</summary>
internal sealed class ReactionRecorder
{
    private const int FramesBetweenChecks = 4;

    /// <summary>Toasts appear close to what was tapped. They may be this far away, because they must fit on the screen.</summary>
    private static readonly Vector2 s_maxToastDistance = new(450, 300);

    /// <summary>Sounds and particle bursts that occur at random moments, so they are not recorded.</summary>
    private static readonly string[] s_randomReactions = ["TaskGoReady", "*SpawnerTwinkle", "*PlateTwinkle", "*LandingPuff"];

    private readonly HeadlessGame _game;
    private readonly HashSet<Component> _knownComponents = new(ReferenceEqualityComparer.Instance);
    private readonly List<string> _reactions = [];
    private int _frame;

    private ReactionRecorder(HeadlessGame game) => _game = game;

    public static bool IsRandomBurst(Particles burst) => s_randomReactions.Contains($"*{burst.Node.Name}");

    /// <summary>
    /// Returns the names of all reactions to an action, separated by spaces. Particle bursts begin with *, toasts are in quotation marks.
    /// </summary>
    /// <param name="game">A game that is idle.</param>
    /// <param name="seconds">How long reactions are recorded after the action.</param>
    public static string RunAndGetReactions(HeadlessGame game, Action action, float seconds = 1.5f)
    {
        var echo = new ReactionRecorder(game);
        echo.FindNewComponents();
        echo._reactions.Clear();
        game.TakePlayedSounds();
        var before = game.FrameCompleted;
        game.FrameCompleted += echo.OnFrame;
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
        return string.Join(" ", echo._reactions.Distinct().Except(s_randomReactions));
    }

    private void OnFrame()
    {
        _reactions.AddRange(_game.TakePlayedSounds());
        if (++_frame % FramesBetweenChecks == 0)
            FindNewComponents();
    }

    private void FindNewComponents()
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
            if (reaction != null && _knownComponents.Add(component))
                _reactions.Add(reaction);
        }

        static bool IsNear(WarningText toast)
        {
            var distance = Vector2.Abs(Camera.WorldToScreen(toast.Container.WorldPosition) - Pointer.Position);
            return distance.X < s_maxToastDistance.X && distance.Y < s_maxToastDistance.Y;
        }
    }
}
