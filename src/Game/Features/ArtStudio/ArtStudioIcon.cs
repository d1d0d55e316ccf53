namespace RibbonRoom;

/// <summary>The studio on the strip: its brush dabs whenever coins come in.</summary>
public sealed class ArtStudioIcon : CoinEventIcon
{
    public Figure EmblemFigure = null!;

    public override Node GetParticleTarget() => EmblemFigure.Node;

    protected override void CountUp(int points, int impact)
    {
        if (!IsCovered)
            EmblemFigure.Play("Animation");
        base.CountUp(points, impact);
    }
}

/// <summary>The studio at home, where steps can be claimed as well.</summary>
public sealed class ArtStudioHomeIcon : RecurringEventHomeIcon
{
    private const float ReplaySeconds = 7;

    public Figure EmblemFigure = null!;

    private float _elapsedTime;

    protected override void UpdateTick()
    {
        base.UpdateTick();
        if ((_elapsedTime += Time.Delta) < ReplaySeconds)
            return;
        _elapsedTime = 0;
        EmblemFigure.Play("Animation");
    }
}
