namespace RibbonRoom;

/// <summary>The studio's icon on the task strip. Its brush moves whenever the player earns coins.</summary>
public sealed class ArtStudioIcon : CoinEventIcon
{
    public Figure EmblemFigure = null!;

    public override Node GetFlightTarget() => EmblemFigure.Node;

    protected override void AnimatePoints(int points, int hitStrength)
    {
        if (!IsHiddenBySpecialTask)
            EmblemFigure.PlayClip("Animation");
        base.AnimatePoints(points, hitStrength);
    }
}

public sealed class ArtStudioHomeIcon : RecurringEventHomeIcon
{
    private const float ReplayIntervalSeconds = 7;

    public Figure EmblemFigure = null!;

    private float _elapsedTime;

    protected override void UpdateTick()
    {
        base.UpdateTick();
        _elapsedTime += Time.DeltaSeconds;
        if (_elapsedTime < ReplayIntervalSeconds)
            return;
        _elapsedTime = 0;
        EmblemFigure.PlayClip("Animation");
    }
}
