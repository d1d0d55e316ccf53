namespace RibbonRoom;

/// <summary>The show of one task: a tool works on the character, and she is delighted with what it leaves.</summary>
public sealed class TaskAnimation : Component
{
    private const float ToolPopSeconds = 0.2f;

    /// <summary>Without one, the task's picture is the tool.</summary>
    public Sprite? ToolSprite;
    public Picture Tool = null!;
    public float WorkSeconds = 0.9f;
    public float AdmireSeconds = 1.5f;

    /// <summary>The tool's way is a figure of loops in this node's rectangle: so many times across, and so many up and down.</summary>
    public Vector2 Strokes = new(2, 1);
    public string WorkClip = "pampered";
    public string Reaction = "cheer";

    /// <summary>How she stands while the player chooses, where her usual pose hides what there is to see.</summary>
    public string? ChoosingClip;

    public async Task Play(CharacterItemController character, Sprite? taskImage)
    {
        Node.SetActive(true);
        var trails = Tool.Node.GetAllInChildren<Particles>().ToList();
        trails.ForEach(trail => trail.Play());
        Tool.Sprite = ToolSprite ?? taskImage;
        character.React(WorkClip);
        SoundRaiser.Raise(SoundController.Sounds.MetaSlide);
        await Work().Wait(Life);

        Sparkle("MakeoverBurst");
        SoundRaiser.Raise(SoundController.Sounds.MetaTaskTick);
        character.React(Reaction);
        trails.ForEach(trail => trail.Stop());
        _ = Tool.Node.ScaleTo(0, ToolPopSeconds).With(Ease.InBack);
        await Async.Delay(AdmireSeconds, Life);
        Node.SetActive(false);
    }

    /// <summary>An effect at the place that this task is about.</summary>
    public void Sparkle(string effect) => Effects.Play(effect, Node.WorldPosition, Node.Parent);

    private Tween Work()
    {
        var tool = Tool.Node;
        tool.SetScale(0);
        tool.ScaleTo(1, ToolPopSeconds).With(Ease.OutBack);
        return Tween
            .Progress(
                WorkSeconds,
                share =>
                {
                    var turn = share * MathF.Tau;
                    tool.AnchoredPosition = Node.Size / 2 * new Vector2(MathF.Sin(turn * Strokes.X), MathF.Cos(turn * Strokes.Y));
                    tool.Rotation = 16 * MathF.Cos(turn * Strokes.X);
                },
                Node
            )
            .With(Ease.Linear);
    }
}
