namespace RibbonRoom;

/// <summary>The figure that leaves a booster's button, does its work on an item and comes home.</summary>
public sealed class BoosterTool : Component
{
    private const float FlightToTargetSeconds = 0.42f,
        FlightBackSeconds = 0.34f,
        ArcHeight = 0.8f;

    public Figure Figure = null!;

    /// <summary>Where it begins its work, in screen units from the item. Near the board's edge it works from the other side.</summary>
    public Vector2 OffsetFromTarget;

    /// <summary>The effect comes with the first frame after this one.</summary>
    public int HitFrame;

    public string? HitEffect;
    public SoundController.Sounds Sound;

    /// <summary>False for a tool that is used up where it hits.</summary>
    public bool ReturnsToButton = true;

    /// <summary>The scale at which it is as large as the button's picture.</summary>
    public float ButtonScale;

    /// <summary>How many uses were asked for that have not hit yet. They follow each other.</summary>
    public int PendingUseCount { get; set; }

    public Task CurrentAnimation { get; set; } = Task.CompletedTask;

    public Task FlyTo(Vector2 target)
    {
        Node.Flipped = OffsetFromTarget.X * target.X > 0;
        Node.Position = Vector2.Zero;
        Node.SetScale(ButtonScale);
        Node.SetActive(true);
        Figure.ClearAllTracks();
        Figure.PlayClip("hit").Speed = 0;
        SoundEffects.Play(Sound);
        var offset = Node.Flipped ? OffsetFromTarget.WithX(-OffsetFromTarget.X) : OffsetFromTarget;
        var destination = target + offset / Screen.UnitsPerWorldUnit;
        return Tween
            .CreateSequence(Node)
            .Append(Node.Jump(destination, ArcHeight, 1, FlightToTargetSeconds).SetEase(Ease.InOutSine))
            .Join(Node.ScaleTo(1, FlightToTargetSeconds).SetEase(Ease.OutBack))
            .WaitForEnd(DestroyToken);
    }

    /// <summary>Over at the hit; the clip plays on.</summary>
    public Task PlayUntilHit()
    {
        var clip = Figure.GetPlayback()!;
        clip.Speed = 1;
        return Async.WaitUntil(() => clip.FrameNumber > HitFrame || clip.IsComplete, DestroyToken);
    }

    public async Task FinishAndReturn()
    {
        await Async.WaitUntil(() => Figure.GetPlayback()!.IsComplete, DestroyToken);
        if (ReturnsToButton)
        {
            await Tween
                .CreateSequence(Node)
                .Append(Node.MoveLocal(Vector2.Zero, FlightBackSeconds).SetEase(Ease.InOutCubic))
                .Join(Node.ScaleTo(ButtonScale, FlightBackSeconds).SetEase(Ease.InQuad))
                .WaitForEnd(DestroyToken);
        }
    }
}
