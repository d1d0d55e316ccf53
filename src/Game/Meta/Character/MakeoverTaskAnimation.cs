namespace RibbonRoom;

/// <summary>The animation of a task: a tool moves over the character, and she is happy about the result.</summary>
public sealed class MakeoverTaskAnimation : Component
{
    private const float ToolScaleAnimationSeconds = 0.2f,
        ToolSwingDegrees = 16;

    /// <summary>If this is null, the task's picture is used as the tool.</summary>
    public Sprite? ToolSprite;
    public Picture ToolPicture = null!;
    public float ToolMotionSeconds = 0.9f;
    public float CharacterReactionSeconds = 1.5f;

    /// <summary>How often the tool moves from side to side and up and down.</summary>
    public Vector2 ToolSwingCountXAndY = new(2, 1);
    public string CharacterClipDuringWork = "pampered";
    public string ReactionClip = "cheer";

    /// <summary>The character's pose while the player chooses an option, or null for her usual pose.</summary>
    public string? PoseWhileChoosing;

    public async Task Play(AnimatedCharacterController character, Sprite? taskImage)
    {
        Node.SetActive(true);
        var trails = ToolPicture.Node.GetComponentsInChildren<Particles>().ToList();
        trails.ForEach(trail => trail.Play());
        ToolPicture.Sprite = ToolSprite ?? taskImage;
        character.PlayGesture(CharacterClipDuringWork);
        SoundEffects.Play(SoundController.Sounds.MetaSlide);
        await StartToolMotion().WaitForEnd(DestroyToken);

        PlayEffect("MakeoverBurst");
        SoundEffects.Play(SoundController.Sounds.MetaTaskTick);
        character.PlayGesture(ReactionClip);
        trails.ForEach(trail => trail.Stop());
        _ = ToolPicture.Node.ScaleTo(0, ToolScaleAnimationSeconds).SetEase(Ease.InBack);
        await Async.Delay(CharacterReactionSeconds, DestroyToken);
        Node.SetActive(false);
    }

    /// <summary>Plays an effect at the position of this task.</summary>
    public void PlayEffect(string effectName) => VisualEffects.Play(effectName, Node.WorldPosition, Node.Parent);

    private Tween StartToolMotion()
    {
        var tool = ToolPicture.Node;
        tool.SetScale(0);
        tool.ScaleTo(1, ToolScaleAnimationSeconds).SetEase(Ease.OutBack);
        return Tween.AnimateProgress(ToolMotionSeconds, MoveTool, Node).SetEase(Ease.Linear);

        void MoveTool(float progress)
        {
            var angle = progress * MathF.Tau;
            tool.AnchoredPosition =
                Node.Size / 2 * new Vector2(MathF.Sin(angle * ToolSwingCountXAndY.X), MathF.Cos(angle * ToolSwingCountXAndY.Y));
            tool.Rotation = ToolSwingDegrees * MathF.Cos(angle * ToolSwingCountXAndY.X);
        }
    }
}
