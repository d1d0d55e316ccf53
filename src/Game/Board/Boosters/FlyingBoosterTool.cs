namespace RibbonRoom;

/// <summary>The animated tool that flies from a booster's button to an item, is used on it and returns.</summary>
public sealed class FlyingBoosterTool : Component
{
    private const float FlightToTargetSeconds = 0.42f,
        FlightBackSeconds = 0.34f,
        ArcHeight = 0.8f;

    public Figure Figure = null!;

    /// <summary>
    /// The tool's position relative to the item, in screen units. It is mirrored on the half of the board where the tool would come too
    /// close to the edge.
    /// </summary>
    public Vector2 OffsetFromTarget;

    /// <summary>The hit effect is played on the first frame after this frame.</summary>
    public int HitFrame;

    public string? HitEffect;
    public SoundController.Sounds Sound;

    /// <summary>False for a tool that disappears after it hits.</summary>
    public bool ReturnsToButton = true;

    /// <summary>The scale at which the tool is as large as the picture on the button.</summary>
    public float ScaleOnButton;

    /// <summary>The number of started uses whose tool has not hit yet. They are animated one after the other.</summary>
    public int PendingUseCount { get; set; }

    public Task CurrentAnimation { get; set; } = Task.CompletedTask;

    public Task FlyTo(Vector2 target)
    {
        var isOffsetTowardsBoardEdge = OffsetFromTarget.X * target.X > 0;
        Node.Flipped = isOffsetTowardsBoardEdge;
        Node.Position = Vector2.Zero;
        Node.SetScale(ScaleOnButton);
        Node.SetActive(true);
        ShowFirstFrameOfHit();
        SoundEffects.Play(Sound);
        var offset = Node.Flipped ? OffsetFromTarget.WithX(-OffsetFromTarget.X) : OffsetFromTarget;
        var destination = target + offset / Screen.UnitsPerWorldUnit;
        return Tween
            .CreateSequence(Node)
            .Append(Node.Jump(destination, ArcHeight, jumps: 1, FlightToTargetSeconds).SetEase(Ease.InOutSine))
            .Join(Node.ScaleTo(1, FlightToTargetSeconds).SetEase(Ease.OutBack))
            .WaitForEnd(DestroyToken);
    }

    private void ShowFirstFrameOfHit()
    {
        Figure.StopClipsOnAllTracks();
        var pausedHitClip = Figure.PlayClip("hit");
        pausedHitClip.Speed = 0;
    }

    /// <summary>
    /// Plays the animation of the tool. The task completes when the tool hits the item, but the animation continues after that.
    /// </summary>
    public Task PlayAnimationUntilHit()
    {
        var clip = Figure.GetPlayback()!;
        clip.Speed = 1;
        return Async.WaitUntil(() => clip.FrameNumber > HitFrame || clip.HasReachedEnd, DestroyToken);
    }

    public async Task FinishAnimationAndReturn()
    {
        await Async.WaitUntil(() => Figure.GetPlayback()!.HasReachedEnd, DestroyToken);
        if (ReturnsToButton)
        {
            await Tween
                .CreateSequence(Node)
                .Append(Node.MoveLocal(Vector2.Zero, FlightBackSeconds).SetEase(Ease.InOutCubic))
                .Join(Node.ScaleTo(ScaleOnButton, FlightBackSeconds).SetEase(Ease.InQuad))
                .WaitForEnd(DestroyToken);
        }
    }
}
