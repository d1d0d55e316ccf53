namespace Tests;

/// <summary>What a player hears and sees of what she does: sounds, bursts (*), toasts and popups, each once and as it comes.</summary>
internal sealed class Echo
{
    private const int FramesBetween = 4;

    /// <summary>A toast speaks of what was tapped, and so it stands there, as far as the screen's edge lets it.</summary>
    private static readonly Vector2 s_near = new(450, 300);

    private static readonly string[] s_byChance = ["TaskGoReady", "*SpawnerTwinkle", "*PlateTwinkle", "*LandingPuff"];

    private readonly HeadlessGame _game;
    private readonly HashSet<Component> _seen = new(ReferenceEqualityComparer.Instance);
    private readonly List<string> _heard = [];
    private int _frame;

    private Echo(HeadlessGame game) => _game = game;

    public static bool IsByChance(Particles burst) => s_byChance.Contains($"*{burst.Node.Name}");

    /// <param name="game">Rests before and after.</param>
    /// <param name="action">What she does.</param>
    /// <param name="seconds">How long she then watches.</param>
    public static string Of(HeadlessGame game, Action action, float seconds = 1.5f)
    {
        var echo = new Echo(game);
        echo.Look();
        echo._heard.Clear();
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
        return string.Join(" ", echo._heard.Distinct().Except(s_byChance));
    }

    private void OnFrame()
    {
        _heard.AddRange(_game.TakePlayedSounds());
        if (++_frame % FramesBetween == 0)
            Look();
    }

    private void Look()
    {
        foreach (var component in Node.Root.GetComponentsInChildren<Component>(activeOnly: true))
        {
            var sight = component switch
            {
                BasePopup popup => popup.GetType().Name,
                WarningText toast => $"“{toast.Text.Text}”{(IsNear(toast) ? "" : " afar")}",
                Particles { IsPlaying: true, Loop: false } burst when burst.Node.Parent?.GetComponentInParents<Particles>() == null =>
                    $"*{burst.Node.Name}",
                _ => null,
            };
            if (sight != null && _seen.Add(component))
                _heard.Add(sight);
        }

        static bool IsNear(WarningText toast) =>
            Vector2.Abs(Camera.WorldToScreen(toast.Container.WorldPosition) - Pointer.Position) is var apart
            && apart.X < s_near.X
            && apart.Y < s_near.Y;
    }
}
