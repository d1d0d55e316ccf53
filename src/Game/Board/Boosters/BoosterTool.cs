namespace RibbonRoom;

/// <summary>The figure that leaves a booster's button, does its work on an item and comes home.</summary>
public sealed class BoosterTool : Component
{
    private const float OutSeconds = 0.42f,
        HomeSeconds = 0.34f,
        Arc = 0.8f;

    public Figure Figure = null!;

    /// <summary>Where it begins its work, in screen units from the item. Near the board's edge it works from the other side.</summary>
    public Vector2 Hover;

    /// <summary>The effect comes with the first frame after this one.</summary>
    public int HitFrame;

    public string? HitEffect;
    public SoundController.Sounds Sound;

    /// <summary>False for a tool that is used up where it hits.</summary>
    public bool Returns = true;

    /// <summary>The scale at which it is as large as the button's picture.</summary>
    public float RestScale;

    /// <summary>How many uses were asked for that have not hit yet. They follow each other.</summary>
    public int Underway { get; set; }

    public Task Work { get; set; } = Task.CompletedTask;

    public Task FlyTo(Vector2 target)
    {
        Node.Flipped = Hover.X * target.X > 0;
        Node.Position = Vector2.Zero;
        Node.SetScale(RestScale);
        Node.SetActive(true);
        Figure.ClearAll();
        Figure.Play("hit").Speed = 0;
        SoundRaiser.Raise(Sound);
        var place = target + (Node.Flipped ? Hover.WithX(-Hover.X) : Hover) / Screen.UnitsPerWorldUnit;
        return Tween
            .Sequence(Node)
            .Append(Node.Jump(place, Arc, 1, OutSeconds).With(Ease.InOutSine))
            .Join(Node.ScaleTo(1, OutSeconds).With(Ease.OutBack))
            .Wait(Life);
    }

    /// <summary>Over at the hit; the clip plays on.</summary>
    public Task Strike()
    {
        var clip = Figure.Current()!;
        clip.Speed = 1;
        return Async.Until(() => clip.Frame > HitFrame || clip.IsComplete, Life);
    }

    public async Task Finish()
    {
        await Async.Until(() => Figure.Current()!.IsComplete, Life);
        if (Returns)
        {
            await Tween
                .Sequence(Node)
                .Append(Node.MoveLocal(Vector2.Zero, HomeSeconds).With(Ease.InOutCubic))
                .Join(Node.ScaleTo(RestScale, HomeSeconds).With(Ease.InQuad))
                .Wait(Life);
        }
    }
}
