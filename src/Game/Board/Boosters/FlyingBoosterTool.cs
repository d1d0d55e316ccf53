namespace RibbonRoom;

/// <summary>The animated tool of a booster, which flies from the booster's button to an item, is used on it and returns.</summary>
public sealed class FlyingBoosterTool : Component
{
    private const float FlightToTargetSeconds = 0.42f,
        FlightBackSeconds = 0.34f,
        FlightArcHeight = 0.8f;

    public Figure Figure = null!;

    /// <summary>The tool's position relative to the item, in screen units. The position is mirrored on one half of the board.</summary>
    public Vector2 OffsetFromTarget;

    /// <summary>The last frame of the animation before the tool hits the item and the hit effect is played.</summary>
    public int HitFrame;

    public string? HitEffect;
    public SoundController.Sounds Sound;

    /// <summary>True if the tool flies back to its button after it has hit the item.</summary>
    public bool ReturnsToButton = true;

    /// <summary>The scale at which the tool has the same size as the picture on the booster's button.</summary>
    public float ScaleOnButton;

    /// <summary>The number of uses whose tool has not hit the item yet.</summary>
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
        var destination = target + offset / Screen.ScreenUnitsPerWorldUnit;
        return Tween
            .CreateSequence(Node)
            .Append(Node.Jump(destination, FlightArcHeight, jumps: 1, FlightToTargetSeconds).SetEase(Ease.InOutSine))
            .AppendInParallel(Node.ScaleTo(1, FlightToTargetSeconds).SetEase(Ease.OutBack))
            .WaitForEnd(DestroyToken);
    }

    private void ShowFirstFrameOfHit()
    {
        Figure.StopClipsOnAllTracks();
        var pausedHitClip = Figure.PlayClip("hit");
        pausedHitClip.Speed = 0;
    }

    /// <summary>The task completes when the tool hits the item, before the animation ends.</summary>
    public Task PlayAnimationUntilHit()
    {
        var clip = Figure.GetPlayback()!;
        clip.Speed = 1;
        return Async.WaitUntil(() => clip.ClipFrameNumber > HitFrame || clip.HasReachedEnd, DestroyToken);
    }

    public async Task FinishAnimationAndReturn()
    {
        await Async.WaitUntil(() => Figure.GetPlayback()!.HasReachedEnd, DestroyToken);
        if (ReturnsToButton)
        {
            await Tween
                .CreateSequence(Node)
                .Append(Node.MoveLocal(Vector2.Zero, FlightBackSeconds).SetEase(Ease.InOutCubic))
                .AppendInParallel(Node.ScaleTo(ScaleOnButton, FlightBackSeconds).SetEase(Ease.InQuad))
                .WaitForEnd(DestroyToken);
        }
    }
}
