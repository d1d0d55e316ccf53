namespace RibbonRoom;

/// <summary>
/// Carries a cashed-in item to its event's icon: it bursts into pieces, and these fly over one after another. An event styles the flight in a
/// view of its own, or derives from it.
/// </summary>
public class CurrencyAnimatedController : Component
{
    /// <summary>How far the pieces scatter, in world units: sideways, and up or down.</summary>
    public Vector2 DisperseX = new(0.3f, 1.2f),
        DisperseY = new(-0.4f, 1.1f);
    public float DisperseSeconds = 0.28f,
        FlightSeconds = 0.55f;

    /// <summary>The height of a flight's arc for each unit that it goes sideways.</summary>
    public float ArcHeight = 0.35f;

    /// <summary>Turns on the way.</summary>
    public float Spin = 1;

    /// <summary>A piece flies with its right side ahead, and does not turn otherwise.</summary>
    public bool FacesTarget;
    public string PieceView = "RecurringEventCurrencyPiece";

    private RecurringEventHandlerBase _handler = null!;
    private BoardScrollableAreaController? _strip;
    private Node? _target;
    private int _progress,
        _level,
        _left;

    /// <summary>The item shrinks, and halfway its pieces are off. The strip shows the icon and holds still until the last has arrived.</summary>
    /// <param name="handler">The event, which has counted the item already.</param>
    /// <param name="item">What was cashed in.</param>
    /// <param name="from">Its place in the world.</param>
    public static void Start(RecurringEventHandlerBase handler, BoardItemData item, Vector2 from)
    {
        var flight = Views.Create<CurrencyAnimatedController>(
            (handler as IBoardItemAnimationHandler)?.GetCurrencyControllerPrefab() ?? "RecurringEventCurrencyFlight",
            RewardLayer.Area
        );
        (flight._handler, flight._progress, flight._level) = (handler, handler.Progress, item.Level);
        if (handler.StripIcon is { } icon)
        {
            (flight._target, flight._strip) = (icon.GetParticleTarget(), CurrentGame.ShownBoard!.BoardScrollableAreaController);
            flight._strip.Visit(icon.Node);
        }
        flight.Shrink(item, from).Forget();
    }

    /// <summary>Sends the pieces off.</summary>
    private void StartAnimation(Vector2 from)
    {
        var sprite = (_handler as IBoardItemCurrencyHandler)?.GetLevelCurrencyImage();
        _left = _handler.GetCurrencyCreationRewardPerLevel(_level);
        for (var i = 0; i < _left; i++)
            Fly(from, sprite, i).Forget();
    }

    protected override void OnDestroy()
    {
        // Whatever became of the pieces, the strip must not stay locked.
        _strip?.EndVisit();
        base.OnDestroy();
    }

    private async Task Shrink(BoardItemData item, Vector2 from)
    {
        var ghost = Views.Create(PieceView, Node);
        ghost.GetInChildren<Picture>()!.Sprite = item.Image;
        ghost.WorldPosition = from;
        ghost.SetScale(1.3f);
        Effects.Play("CollectSparks", from);
        var shrinking = AnimationLoop.Named(RecurringEventContent.Shared.CurrencyScaleDownAnim).StartAnim(ghost).OnComplete(ghost.Destroy);
        await Async.Delay(shrinking.Duration / 2, Life);
        if (_target.IsAlive())
            StartAnimation(from);
        else
            Node.Destroy();
    }

    private async Task Fly(Vector2 from, Sprite? sprite, int index)
    {
        var piece = Views.Create(PieceView, Node);
        piece.GetInChildren<Picture>()!.Sprite = sprite;
        piece.WorldPosition = from;
        piece.SetScale(0);
        var side = Rng.Cosmetic(0, 1) > 0.5f ? 1 : -1;
        var offset = new Vector2(Rng.Cosmetic(DisperseX.X, DisperseX.Y) * side, Rng.Cosmetic(DisperseY.X, DisperseY.Y));
        _ = piece.ScaleTo(1, DisperseSeconds).With(Ease.OutBack);
        await piece.Move(from + offset, DisperseSeconds).With(Ease.OutCubic).Wait(Life);
        await Async.Delay(index * 0.06f, Life);

        var (start, height) = (piece.WorldPosition, Math.Abs(_target!.WorldPosition.X - from.X) * ArcHeight + 0.6f);
        var turn = (_target.WorldPosition.X < start.X ? 360 : -360) * Spin;
        await Tween
            .Value(
                0,
                1,
                FlightSeconds,
                share =>
                {
                    // The icon may still be on its way into view.
                    var end = _target.IsAlive() ? _target.WorldPosition : start;
                    var way = end - start + new Vector2(0, 4 * (1 - 2 * share) * height);
                    piece.WorldPosition = Vector2.Lerp(start, end, share) + new Vector2(0, 4 * share * (1 - share) * height);
                    piece.Rotation = FacesTarget ? MathF.Atan2(way.Y, way.X) / Maths.DegreesToRadians : turn * share;
                    piece.SetScale(1 - 0.35f * share);
                },
                piece
            )
            .With(Ease.InSine)
            .Wait(Life);
        Arrive(piece, isFirst: index == 0);
    }

    private void Arrive(Node piece, bool isFirst)
    {
        piece.Destroy();
        var impact = (_handler as IHasImpactfulBoardIconHandler)?.GetParticleImpactLevel(_level) ?? 0;
        if (isFirst)
            _handler.StripIcon?.ShowPoints(_progress, impact);
        _handler.StripIcon?.Hit();
        if (--_left == 0)
            Node.Destroy();
    }
}
